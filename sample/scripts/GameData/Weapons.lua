-- The weapons of figures. Times are in seconds, and effects are ids from GameData/Resources.
-- A weapon whose clip has one shot waits for the server's message before each shot. A weapon with more shots fires by itself, and the
-- server only decides what it hits.
local Kinds = require 'GameData.Kinds'
local Bullet, Number = Kinds.Bullet, Kinds.Number

-- The params of a straight shot are its speed, and those of an arc are its smallest and greatest angle and its gravity. Both kinds of shots
-- need a projectile, the "trail".
return {
    -- A rifle. It hits at once, without a projectile, and the effect at its muzzle contains the tracer.
    [1] = {
        clip = 5, reload = 3, interval = 0.9, muzzles = 1, number = Number.fast, flash = 'MuzzleRifle', hurt = { man = 'HitSoldier', vehicle = 'Ricochet', building = 'HitEarth' }, dirt = 'HitEarth',
        bullet = Bullet.none, missLength = 1.5, missWidth = 0.6, fireDelay = 0.05, fireTime = 0.4,
        sound = 'event:/SFX/shot', groupSound = 'event:/SFX/volley', loudest = 4,
    },
    -- A hand grenade.
    [2] = {
        clip = 1, reload = 12, interval = 12, muzzles = 1, hurt = { man = 'HitGround', vehicle = 'HitVehicle', building = 'HitBuilding' }, dirt = 'HitGround', throws = true,
        bullet = Bullet.arc, trail = 'Grenade', params = { 45, 60, -12 }, missLength = 1, missWidth = 1, fireDelay = 0.6, fireTime = 1.4,
    },
    -- The gun of a tank.
    [3] = {
        clip = 1, reload = 6, interval = 6, muzzles = 1, flash = 'MuzzleCannon', hurt = { man = 'HitGround', vehicle = 'HitVehicle', building = 'HitBuilding' }, dirt = 'HitGround', crater = 'Crater',
        throws = true, bullet = Bullet.straight, trail = 'Tracer', params = { 38 }, missLength = 3, missWidth = 1, fireDelay = 0.05, fireTime = 0.7,
        sound = 'event:/SFX/cannon', groupSound = 'event:/SFX/barrage', loudest = 2,
        bounce = { effect = 'Ricochet', bullet = 'Tracer', dirt = 'HitEarth', probability = 0.15, offset = 20, steepest = 30, nearest = 4, farthest = 9 },
    },
    -- A field gun or a howitzer.
    [4] = {
        clip = 1, reload = 9, interval = 9, muzzles = 1, flash = 'MuzzleHowitzer', hurt = { man = 'HitGround', vehicle = 'HitVehicle', building = 'HitBuilding' }, dirt = 'HitGround', crater = 'CraterLarge',
        throws = true, bullet = Bullet.arc, trail = 'Shell', params = { 35, 50, -20 }, missLength = 5, missWidth = 3, fireDelay = 0.1, fireTime = 0.8,
        sound = 'event:/SFX/howitzer', groupSound = 'event:/SFX/barrage', loudest = 2,
    },
    -- A rack of rockets.
    [5] = {
        clip = 8, reload = 14, interval = 0.35, muzzles = 8, flash = 'MuzzleCannon', hurt = { man = 'HitGround', vehicle = 'HitVehicle', building = 'HitBuilding' }, dirt = 'HitGround', crater = 'Crater',
        throws = true, bullet = Bullet.arc, trail = 'Rocket', params = { 30, 45, -16 }, missLength = 6, missWidth = 4, fireDelay = 0.05, fireTime = 0.3,
        sound = 'event:/SFX/howitzer', groupSound = 'event:/SFX/barrage', loudest = 3,
    },
}
