from _synth import drum, horn, in_room, mix, pitch, save

# A watchman on the wall: a short call and a long one, a fifth higher.
call = []
for start, name, length in ((0, "D3", 0.55), (0.5, "A3", 1.9)):
    for shift, loud in ((1.0, 0.6), (1.004, 0.4), (0.5, 0.25)):
        call.append((start, loud, horn(pitch(name) * shift, length, 0.07, length * 0.45)))
save(in_room(mix(2.5, *call, (0, 0.25, drum(110.0)), (0.5, 0.3, drum(110.0))), 0.45, 1.6))
