from _chest import closed

closed("wood", "silver", "blue")
