#pragma once

#include "figure.h"

// What makes one know somebody from afar: crowns, wings, antlers, pelts, a bird on the shoulder.

/// Leaves on a twig around the head, with flowers if these have a colour.
void garland(Figure& who, int leaves, int flowers = 0);
/// Small lights in the hair.
void stars(Figure& who, int count);
/// A crown of rays.
void sun_crown(Figure& who, const Material& stuff, int rays = 11);
/// Wings of feathers on both sides of a helmet.
void wings(Figure& who, Tint tint, float size = 1);
void antlers(Figure& who, const Material& stuff);
/// Horns that curl beside the ears like those of a ram.
void ram_horns(Figure& who, const Material& stuff, float size = 1);
/// Horns that grow from the temples, outwards and then up.
void bull_horns(Figure& who, const Material& stuff, float size = 1);
/// The pelt of a wolf, with its head on top of the wearer's own.
void wolf_pelt(Figure& who, Tint tint);
/// A bird of prey on the shoulder at one side.
void falcon(Figure& who, float side);
/// A feather stuck into the hair at one side.
void hair_feather(Figure& who, float side, Tint tint, float size = 1);
/// Rings of metal around a beard or a tail.
void bead(Figure& who, const Material& stuff, Vec at, float r);
/// A horn to blow, with two rims, from mouthpiece to bell.
void blowing_horn(Figure& who, const std::vector<Vec>& way, const Material& stuff, const Material& rims,
                  float bell = 0.36F);
void crossbow(Figure& who, const Pose& place);
/// An arrow that burns at its tip.
void fire_arrow(Figure& who, Vec from, Vec to);
/// Cloth over mouth and nose.
void mask(Figure& who, const Material& stuff);
/// A glass in front of one eye.
void monocle(Figure& who, const Material& frame, float side);
