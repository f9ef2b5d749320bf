from _button import button

button("gold", "red", "#ffb08a", "#4f0710")
