-- Places on figures: the slot that they fill, the part and bone that carry them, and where they lie there.
local Slot = require('GameData.Kinds').Slot

return {
    [101] = { slot = Slot.muzzle, mesh = 'Rifleman', bone = 'Rifle', at = { 0, 0, 0.7 } },
    [102] = { slot = Slot.hurt, mesh = 'Rifleman', bone = 'Chest', at = { 0, 0, 0 }, jitter = { 0.1, 0.3, 0.1 } },
    [103] = { slot = Slot.secondMuzzle, mesh = 'Rifleman', bone = 'HandRight', at = { 0, 0, 0 } },
    [201] = { slot = Slot.muzzle, mesh = 'TankTurret', bone = 'Barrel', at = { 0, 1.4, 0 }, turn = { -90, 0, 0 } },
    [202] = { slot = Slot.hurt, mesh = 'TankHull', bone = 'Hull', at = { 0, 0.3, 0 }, jitter = { 0.8, 0.2, 1.5 } },
    [203] = { slot = Slot.engine, mesh = 'TankHull', bone = 'Hull', at = { 0, 0.4, -1.9 } },
    [204] = { slot = Slot.dust, mesh = 'TankHull', bone = 'Hull', at = { 0, -0.8, -1.9 } },
    [205] = { slot = Slot.damage, mesh = 'TankTurret', bone = 'Turret', at = { -0.2, 0.4, -0.2 } },
    [301] = { slot = Slot.muzzle, mesh = 'FieldGun', bone = 'Barrel', at = { 0, 0, 1.6 } },
    [302] = { slot = Slot.hurt, mesh = 'FieldGun', bone = 'Carriage', at = { 0, 0.5, 0 }, jitter = { 0.4, 0.2, 0.4 } },
    [303] = { slot = Slot.crewLeft, mesh = 'FieldGun', bone = 'Carriage', at = { -0.9, 0, -0.6 } },
    [304] = { slot = Slot.crewRight, mesh = 'FieldGun', bone = 'Carriage', at = { 0.9, 0, -0.6 } },
    [305] = { slot = Slot.towed, mesh = 'FieldGun', bone = 'Carriage', at = { 0, 0.5, -1.8 } },
    [306] = { slot = Slot.center, mesh = 'FieldGun', bone = 'Carriage', at = { 0, 0, 0 } },
    [401] = { slot = Slot.hurt, mesh = 'Truck', bone = 'Body', at = { 0, 0.8, 0 }, jitter = { 0.5, 0.3, 1 } },
    [402] = { slot = Slot.hitch, mesh = 'Truck', bone = 'Body', at = { 0, 0.5, -2.2 } },
    [501] = { slot = Slot.hurt, mesh = 'Rifleman', bone = 'Chest', at = { 0, 0, 0 } },
}
