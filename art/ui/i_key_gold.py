from _key import key

key("gold", "red")
