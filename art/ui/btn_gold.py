from _button import button

button("bronze", "gold", "#fff6b8", "#8a4a0e")
