-- Kinds of armies: what they carry and which figures they have. Recovery is in percent of the full hit points a second.
return {
    [1] = { population = 1, recover = 0.4, garrisonRecover = 1, meshes = { 1 }, weapon = 1, secondWeapon = 2 },
    [2] = { population = 4, recover = 0.2, garrisonRecover = 0.5, meshes = { 2 }, weapon = 3 },
    [3] = { population = 3, recover = 0.2, garrisonRecover = 0.8, meshes = { 3 }, weapon = 4 },
    [4] = { population = 1, recover = 0.2, garrisonRecover = 0.5, meshes = { 4 } },
    [5] = { population = 1, recover = 0.4, garrisonRecover = 1, meshes = { 5 } },
    [6] = { population = 4, recover = 0.2, garrisonRecover = 0.5, meshes = { 6 }, weapon = 4 },
    [7] = { population = 4, recover = 0.2, garrisonRecover = 0.5, meshes = { 7 }, weapon = 3 },
    [8] = { population = 4, recover = 0.2, garrisonRecover = 0.5, meshes = { 8 }, weapon = 5 },
    [9] = { population = 2, recover = 0.2, garrisonRecover = 0.5, meshes = { 9 }, weapon = 1 },
}
