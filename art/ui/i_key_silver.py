from _key import key

key("silver", "blue")
