from _chest import opened

opened("wood", "gold", "red")
