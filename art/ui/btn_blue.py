from _button import button

button("gold", "blue", "#9fd4ff", "#0b1f5c")
