from _relief import Relief
from _weapons import sword

art = Relief()
# Light all over, since alarms tint it red.
for side in (1, -1):
    sword(art, f"translate(64 64) scale({side * 1.22} 1.22) rotate(-45) translate(-64 -63)", "silver", "silver", "white")
art.save()
