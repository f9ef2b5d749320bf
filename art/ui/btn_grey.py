from _button import button

button("iron", "stone", "#e8edf5", "#2c3242")
