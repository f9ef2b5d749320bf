from _chest import closed

closed("leather", "gold", "red")
