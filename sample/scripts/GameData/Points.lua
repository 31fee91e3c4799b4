-- Points on figures: the slot that each point fills, the mesh and the bone that carry it, and its position there.
local Slot = require('GameData.Kinds').Slot

-- Shots leave a muzzle along its z axis, but these barrels lie along the y axis of their bone. This rotation turns z to y.
local ALONG_BARREL = { -90, 0, 0 }

local points = {
    [101] = { slot = Slot.muzzle, mesh = 'Rifleman', bone = 'Rifle', at = { 0, 0.03, 0.8 } },
    [102] = { slot = Slot.hurt, mesh = 'Rifleman', bone = 'Chest', at = { 0, 0.3, 0 }, jitter = { 0.1, 0.3, 0.1 } },
    [103] = { slot = Slot.secondMuzzle, mesh = 'Rifleman', bone = 'HandRight', at = { 0, -0.5, 0.25 } },
    [104] = { slot = Slot.skill, mesh = 'Rifleman', bone = 'Rifle', at = { 0, 0.03, 0.8 } },
    [201] = { slot = Slot.muzzle, mesh = 'TankTurret', bone = 'Barrel', at = { 0, 2.15, 0 }, turn = ALONG_BARREL },
    [202] = { slot = Slot.hurt, mesh = 'TankHull', bone = 'Hull', at = { 0, 0.3, 0 }, jitter = { 0.8, 0.2, 1.5 } },
    [203] = { slot = Slot.engine, mesh = 'TankHull', bone = 'Hull', at = { 0, 0.4, -1.9 } },
    [204] = { slot = Slot.dust, mesh = 'TankHull', bone = 'Hull', at = { 0, -0.8, -1.9 } },
    [205] = { slot = Slot.damage, mesh = 'TankHull', bone = 'Hull', at = { 0, 0.5, -1.2 } },
    [206] = { slot = Slot.explosion, mesh = 'TankHull', bone = 'Hull', at = { 0, 0.3, 0 } },
    [207] = { slot = Slot.skill, mesh = 'TankTurret', bone = 'Barrel', at = { 0, 2.15, 0 }, turn = ALONG_BARREL },
    [301] = { slot = Slot.muzzle, mesh = 'FieldGun', bone = 'Barrel', at = { 0, 0, 2.25 } },
    [302] = { slot = Slot.hurt, mesh = 'FieldGun', bone = 'Carriage', at = { 0, 0.5, 0 }, jitter = { 0.4, 0.2, 0.4 } },
    [303] = { slot = Slot.crewLeft, mesh = 'FieldGun', bone = 'Carriage', at = { -1.3, 0, -1.1 } },
    [304] = { slot = Slot.crewRight, mesh = 'FieldGun', bone = 'Carriage', at = { 1.3, 0, -1.1 } },
    [305] = { slot = Slot.towed, mesh = 'FieldGun', bone = 'Carriage', at = { 0, 0.5, -2.3 } },
    [306] = { slot = Slot.center, mesh = 'FieldGun', bone = 'Carriage', at = { 0, 0, 0 } },
    [307] = { slot = Slot.explosion, mesh = 'FieldGun', bone = 'Carriage', at = { 0, 0.5, 0 } },
    [401] = { slot = Slot.hurt, mesh = 'Truck', bone = 'Body', at = { 0, 0.8, 0 }, jitter = { 0.5, 0.3, 1 } },
    [402] = { slot = Slot.hitch, mesh = 'Truck', bone = 'Body', at = { 0, 0.6, -2.1 } },
    [403] = { slot = Slot.muzzle, mesh = 'Truck', bone = 'Body', at = { 0, 1.4, 0.6 } },
    [404] = { slot = Slot.explosion, mesh = 'Truck', bone = 'Body', at = { 0, 0.6, 0 } },
    [405] = { slot = Slot.engine, mesh = 'Truck', bone = 'Body', at = { 0.8, 0.3, 1 } },
    [406] = { slot = Slot.dust, mesh = 'Truck', bone = 'Body', at = { 0, 0, -1.8 } },
    [501] = { slot = Slot.hurt, mesh = 'Rifleman', bone = 'Chest', at = { 0, 0.3, 0 } },
    [601] = { slot = Slot.muzzle, mesh = 'SelfPropelledGun', bone = 'Barrel', at = { 0, 2.8, 0 }, turn = ALONG_BARREL },
    [602] = { slot = Slot.hurt, mesh = 'SelfPropelledGun', bone = 'Hull', at = { 0, 0.3, 0 }, jitter = { 0.8, 0.2, 1.4 } },
    [603] = { slot = Slot.crewLeft, mesh = 'SelfPropelledGun', bone = 'Hull', at = { -0.62, -0.2, -1.3 } },
    [604] = { slot = Slot.crewRight, mesh = 'SelfPropelledGun', bone = 'Hull', at = { 0.62, -0.2, -1.3 } },
    [605] = { slot = Slot.dust, mesh = 'SelfPropelledGun', bone = 'Hull', at = { 0, -0.8, -1.8 } },
    [606] = { slot = Slot.explosion, mesh = 'SelfPropelledGun', bone = 'Hull', at = { 0, 0.3, 0 } },
    [607] = { slot = Slot.engine, mesh = 'SelfPropelledGun', bone = 'Hull', at = { 0.9, 0.5, 1 } },
    [608] = { slot = Slot.damage, mesh = 'SelfPropelledGun', bone = 'Hull', at = { 0, 0.6, 0.4 } },
    [701] = { slot = Slot.muzzle, mesh = 'TankDestroyer', bone = 'Barrel', at = { 0, 3.4, 0 }, turn = ALONG_BARREL },
    [702] = { slot = Slot.hurt, mesh = 'TankDestroyer', bone = 'Hull', at = { 0, 0.3, 0 }, jitter = { 0.8, 0.2, 1.5 } },
    [703] = { slot = Slot.engine, mesh = 'TankDestroyer', bone = 'Hull', at = { 0, 0.4, -1.9 } },
    [704] = { slot = Slot.dust, mesh = 'TankDestroyer', bone = 'Hull', at = { 0, -0.8, -1.9 } },
    [705] = { slot = Slot.damage, mesh = 'TankDestroyer', bone = 'Hull', at = { 0, 0.5, -1.2 } },
    [706] = { slot = Slot.explosion, mesh = 'TankDestroyer', bone = 'Hull', at = { 0, 0.3, 0 } },
    [802] = { slot = Slot.hurt, mesh = 'RocketCarrier', bone = 'Hull', at = { 0, 0.3, 0 }, jitter = { 0.8, 0.2, 1.4 } },
    [803] = { slot = Slot.dust, mesh = 'RocketCarrier', bone = 'Hull', at = { 0, -0.8, -1.9 } },
    [804] = { slot = Slot.engine, mesh = 'RocketCarrier', bone = 'Hull', at = { 0.9, 0.4, 1.4 } },
    [805] = { slot = Slot.damage, mesh = 'RocketCarrier', bone = 'Hull', at = { 0, 0.5, 1 } },
    [806] = { slot = Slot.explosion, mesh = 'RocketCarrier', bone = 'Hull', at = { 0, 0.3, 0 } },
}

-- The eight tubes of a rocket carrier, in two rows.
for tube = 0, 7 do
    points[810 + tube] = {
        slot = Slot.muzzle + tube, mesh = 'RocketCarrier', bone = 'Barrel',
        at = { (tube % 4 - 1.5) * 0.44, 2.2, tube < 4 and 0 or 0.44 }, turn = ALONG_BARREL,
    }
end

return points
