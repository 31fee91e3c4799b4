-- Names for numbers that the client uses.
local Known = require 'Utils.Known'

local kinds = {
    Unit = { infantry = 1, tank = 2, gunCarriage = 3, tankDestroyer = 4, towedGun = 5, truck = 6, baseCar = 7, officer = 1001 },
    Weapon = { main = 1, second = 2 },
    Mesh = { body = 0, turret = 1 },
    Pool = { none = 0, own = 1, normal = 2, effect = 3, ui = 4 },
    Bullet = { none = 0, straight = 1, arc = 2 },
    -- The relation of a side to the player. It also decides how names and badges look.
    Side = { own = 0, enemy = 1, ally = 2, nobody = 3 },
    SkillPlace = { self = 1, target = 2 },
    -- Styles of the numbers that show damage.
    Number = { normal = 1, fast = 2, skill = 3, healed = 4 },
    -- Points on a figure for effects, its crew and its hitch.
    Slot = {
        smoke = 1, explosion = 2, hurt = 3, engine = 4, dust = 7, center = 11, missed = 12, damage = 13,
        crewLeft = 5, crewRight = 6, crewCenter = 8, hitch = 9, towed = 10,
        muzzle = 101, secondMuzzle = 201, skill = 301,
    },
    -- The purposes of animation clips. Each figure has a list with the clips of its own model.
    Clip = {
        -- Soldiers.
        stand = 1, lookAround = 2, checkGun = 6, run = 10, runBriskly = 11, halt = 12,
        walk = 13, walkEasily = 14, walkTired = 15, walkBack = 16, walkLeft = 17, walkRight = 18,
        aim = 20, shoot = 21, lower = 22, hold = 23, throw = 24, reload = 25,
        squat = 30, squatShoot = 31, rise = 32, squatHold = 33, squatReload = 35,
        lieDown = 40, lieShoot = 41, getUp = 42, lieHold = 43, lieReload = 45, lieTurnLeft = 46, lieTurnRight = 47,
        fall = 50, fallBack = 51, squatFall = 52, lieStill = 53, fallHard = 54,
        fly = 60, flyFar = 61, slide = 62, slideFar = 63, serve = 70,
        -- Vehicles and guns.
        idle = 101, wait = 102, drive = 103, driveLeft = 104, driveRight = 105, slow = 106, brake = 109,
        wreck = 110, wreckAside = 111, wreckAsideEnd = 112, wreckNose = 113,
        fire = 120, fireBack = 121, fireLeft = 122, fireRight = 123, unfold = 130, fold = 131, folded = 132,
    },
}

for kind, names in pairs(kinds) do Known('Kinds.' .. kind, names) end

return kinds
