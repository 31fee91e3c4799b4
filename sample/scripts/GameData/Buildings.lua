-- Buildings that can be attacked: the points where they are hit, the points where missed shots land, and the points from which they fire.

-- The client's numbers for kinds of buildings. A village can be damaged, but it never falls.
local VILLAGE = 2
local DEPOT = 3

return {
    [1] = {
        type = VILLAGE, model = 'Village', hasFlag = true,
        attacked = 'HitBuilding', damaged = 'TurretSmoke', dead = 'Explosion',
        hurtPoints = { { 0, 1.5, 1.2 }, { 0.9, 1, 0.8 }, { -0.9, 1, 0.8 } },
        missPoints = { { 0, 0, 3.4 }, { 3, 0, 1.5 }, { -3, 0, 1.5 } },
        muzzles = { { 1, 1.2, 0 } },
    },
    [2] = {
        type = DEPOT, model = 'Depot', falling = 'DepotFalling', ruin = 'DepotFallen',
        attacked = 'HitBuilding', damaged = 'TurretSmoke', dead = 'Explosion',
        hurtPoints = { { 0, 0.6, 0.9 } },
        missPoints = { { 0, 0, 2.4 }, { 2.2, 0, 1 }, { -2.2, 0, 1 } },
        muzzles = { { 1.4, 0.5, 0 } },
    },
}
