-- The weapons of figures. Times are in seconds, and effects are ids from GameData/Resources. The fields of a weapon are:
--   clip, reload, interval      number of shots until the weapon reloads, time for this, and time between two shots
--   muzzles                     number of points on the figure that fire in turn
--   flash, dirt, crater         effects at the muzzle, where a shot hits the ground, and on the ground afterwards
--   hurt                        effects on a target that was hit, by the kind of target
--   throws                      true if a hit can throw soldiers through the air
--   number                      style of the numbers that show the damage; without it, the normal style
--   bullet, trail, params       kind, template and flight of the projectile
--   missLength, missWidth       how far from the target a missed shot may land, along its way and beside it
--   fireDelay, fireTime         time from the beginning of the fire clip until the shot, and until the end
--   sound, groupSound, loudest  sound of a single shot, sound of a whole troop, and number of shots above which only the second one plays
--   bounce                      for shots that can bounce off a vehicle
--
-- A weapon whose clip has one shot waits for the server's message before each shot. A weapon with more shots fires by itself, and the
-- server only decides what it hits.
local Kinds = require 'GameData.Kinds'
local Bullet, Number = Kinds.Bullet, Kinds.Number

-- The effects of a shell or a grenade on its targets.
local SHELL_HITS = { man = 'HitGround', vehicle = 'HitVehicle', building = 'HitBuilding' }

-- The params of a straight shot are its speed, and those of an arc are its smallest and greatest angle and its gravity. Both kinds of shots
-- need a projectile, the "trail".
return {
    -- A rifle. It hits at once, without a projectile, and the effect at its muzzle contains the tracer.
    [1] = {
        clip = 5, reload = 3, interval = 0.9, muzzles = 1, number = Number.fast,
        flash = 'MuzzleRifle', dirt = 'HitEarth', hurt = { man = 'HitSoldier', vehicle = 'Ricochet', building = 'HitEarth' },
        bullet = Bullet.none, missLength = 1.5, missWidth = 0.6, fireDelay = 0.05, fireTime = 0.4,
        sound = 'event:/SFX/shot', groupSound = 'event:/SFX/volley', loudest = 4,
    },
    -- A hand grenade.
    [2] = {
        clip = 1, reload = 12, interval = 12, muzzles = 1, throws = true,
        dirt = 'HitGround', hurt = SHELL_HITS,
        bullet = Bullet.arc, trail = 'Grenade', params = { 45, 60, -12 }, missLength = 1, missWidth = 1, fireDelay = 0.6, fireTime = 1.4,
    },
    -- The gun of a tank.
    [3] = {
        clip = 1, reload = 6, interval = 6, muzzles = 1, throws = true,
        flash = 'MuzzleCannon', dirt = 'HitGround', crater = 'Crater', hurt = SHELL_HITS,
        bullet = Bullet.straight, trail = 'Tracer', params = { 38 }, missLength = 3, missWidth = 1, fireDelay = 0.05, fireTime = 0.7,
        sound = 'event:/SFX/cannon', groupSound = 'event:/SFX/barrage', loudest = 2,
        bounce = {
            effect = 'Ricochet', bullet = 'Tracer', dirt = 'HitEarth', probability = 0.15,
            offset = 20, steepest = 30, nearest = 4, farthest = 9,
        },
    },
    -- A field gun or a howitzer.
    [4] = {
        clip = 1, reload = 9, interval = 9, muzzles = 1, throws = true,
        flash = 'MuzzleHowitzer', dirt = 'HitGround', crater = 'CraterLarge', hurt = SHELL_HITS,
        bullet = Bullet.arc, trail = 'Shell', params = { 35, 50, -20 }, missLength = 5, missWidth = 3, fireDelay = 0.1, fireTime = 0.8,
        sound = 'event:/SFX/howitzer', groupSound = 'event:/SFX/barrage', loudest = 2,
    },
    -- A rack of rockets.
    [5] = {
        clip = 8, reload = 14, interval = 0.35, muzzles = 8, throws = true,
        flash = 'MuzzleCannon', dirt = 'HitGround', crater = 'Crater', hurt = SHELL_HITS,
        bullet = Bullet.arc, trail = 'Rocket', params = { 30, 45, -16 }, missLength = 6, missWidth = 4, fireDelay = 0.05, fireTime = 0.3,
        sound = 'event:/SFX/howitzer', groupSound = 'event:/SFX/barrage', loudest = 3,
    },
}
