from _button import button

button("gold", "green", "#d6ff8e", "#0c3d14")
