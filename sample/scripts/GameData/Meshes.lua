-- Figures: their meshes, how they move, and how they die. Lengths are in units of the world, times in seconds, and angles in degrees.
-- Effects are ids from GameData/Resources. The fields of a figure are:
--   type, meshes                    kind of figure, and the names and kinds of its meshes
--   truckArmy, isTowedBackwards     for guns: the row in GameData/Armies of the truck that tows them, and how they hang on it
--   reloads                         true if the troop's sign shows when the figures reload
--   acceleration                    gain of speed per second, up to the speed of the army. Soldiers reach this speed at once
--   turn, fightTurn                 angles per second outside of a fight and in a fight
--   size, repulsion, mass           space that the figure needs, and how strongly it pushes others away and resists them
--   scale, effectScale              size on the map in proportion to the model, and the size of effects
--   points, attachments             rows in GameData/Points and GameData/Attachments
--   crew                            rows in GameData/Armies of the figures that serve a gun, by slot
--   clips, turrets                  names of the model's clips by purpose, and the bones that turn towards a target
--   body                            length, width and height of a vehicle where shots hit it, in units of the model
--   stances                         limits for a random number from 0 to 1, up to which soldiers shoot standing, squatting and lying
--   slide, smoke, shotDust, damaged effects of a soldier who slides over the ground, of the engine, of a shot, and of heavy damage
--   moving                          sound of the moving figure
--   death                           how it ends, as described below
--
-- The fields of a death are:
--   weights, flyWeights             limits for a random number from 0 to 1 that chooses a clip on the ground, or one in the air
--   flyProbability                  how often an explosion throws a soldier through the air, from 0 to 1
--   dark, shakes                    for each clip, the time after which a wreck turns grey and the camera shakes
--   stays                           shortest and longest time for which the body stays
--   effects, effectsWithoutWreck    effects when the figure dies, and when a vehicle leaves no wreck
--   stains, turret                  effects on the ground, and on a turret that is thrown off
--   speeds, angles                  smallest and greatest speed and angle of what flies through the air
--   spread, gravity, slide          random change of its direction, its gravity, and how fast it stops on the ground
--   sink, lastSink                  how the body first sinks a little, and later disappears in the ground
local Kinds = require 'GameData.Kinds'
local Unit, Mesh, Slot, Clip, Side = Kinds.Unit, Kinds.Mesh, Kinds.Slot, Kinds.Clip, Kinds.Side

-- Size of most figures on the map, in proportion to their models.
local SCALE = 0.6

local TRUCK_CLIPS = {
    [Clip.idle] = 'Idle', [Clip.brake] = 'Brake', [Clip.wreck] = 'Wreck',
    [Clip.drive] = 'Drive', [Clip.driveLeft] = 'Drive', [Clip.driveRight] = 'Drive',
}

-- Returns how a vehicle ends: it burns, sinks a little, and finally disappears in the ground. The parameter contains values that differ
-- from this.
local function wreck(ownValues)
    local death = {
        weights = { 1 }, dark = { 0.3 }, shakes = { 0.1 }, stays = { 9, 11 },
        effects = { 'Explosion', 'Wreck', 'Burnt' }, effectsWithoutWreck = { 'Explosion', 'Burnt' },
        sink = { after = 5, time = 3, depth = 0.15 }, lastSink = { time = 2, depth = 1.6 },
    }
    for name, value in pairs(ownValues or {}) do death[name] = value end
    return death
end

-- Returns the record of a vehicle. The parameter contains the values that only this vehicle has, and replacements for the usual values
-- below.
local function vehicle(ownValues)
    local record = {
        acceleration = 2, turn = 90, fightTurn = 60, size = 1.6, repulsion = 1.5, mass = 10, scale = SCALE, effectScale = 1,
        clips = {
            [Clip.idle] = 'Idle', [Clip.slow] = 'Drive', [Clip.brake] = 'Brake', [Clip.fire] = 'Fire', [Clip.wreck] = 'Wreck',
            [Clip.drive] = 'Drive', [Clip.driveLeft] = 'DriveLeft', [Clip.driveRight] = 'DriveRight',
        },
        body = { 3.8, 3, 1.6 },
        smoke = { start = 'Exhaust', run = 'DrivingDust', stop = 'Exhaust' }, shotDust = 'ShotDust', damaged = 'HurtSmoke',
        moving = 'event:/SFX/engine', death = wreck(),
    }
    for name, value in pairs(ownValues) do record[name] = value end
    return record
end

-- Returns the record of a soldier. The parameter contains the values that only this soldier has, and replacements for the usual values
-- below.
local function soldier(ownValues)
    local record = {
        type = Unit.infantry, meshes = { { 'Rifleman', Mesh.body } },
        acceleration = 4, turn = 360, fightTurn = 360, size = 0.5, repulsion = 1, mass = 1, scale = SCALE, effectScale = 1,
        clips = {
            [Clip.stand] = 'Stand', [Clip.lookAround] = 'LookAround', [Clip.checkGun] = 'Reload', [Clip.halt] = 'Stand',
            [Clip.run] = 'Run', [Clip.runBriskly] = 'Run', [Clip.walk] = 'Walk', [Clip.walkEasily] = 'Walk', [Clip.walkTired] = 'Walk',
            [Clip.walkBack] = 'Walk', [Clip.walkLeft] = 'Walk', [Clip.walkRight] = 'Walk',

            [Clip.aim] = 'Aim', [Clip.shoot] = 'Shoot', [Clip.hold] = 'Hold', [Clip.lower] = 'Lower',
            [Clip.throw] = 'Throw', [Clip.reload] = 'Reload', [Clip.serve] = 'Serve',

            [Clip.squat] = 'Squat', [Clip.squatShoot] = 'SquatShoot', [Clip.squatHold] = 'SquatHold',
            [Clip.squatReload] = 'SquatHold', [Clip.rise] = 'Rise',

            [Clip.lieDown] = 'LieDown', [Clip.lieShoot] = 'LieShoot', [Clip.lieHold] = 'LieHold', [Clip.lieReload] = 'LieHold',
            [Clip.lieTurnLeft] = 'LieHold', [Clip.lieTurnRight] = 'LieHold', [Clip.getUp] = 'GetUp',

            [Clip.fall] = 'Fall', [Clip.fallBack] = 'FallBack', [Clip.fallHard] = 'Fall', [Clip.squatFall] = 'SquatFall',
            [Clip.lieStill] = 'LieHold', [Clip.fly] = 'Fly', [Clip.flyFar] = 'Fly', [Clip.slide] = 'Slide', [Clip.slideFar] = 'Slide',
        },
        stances = { 0.5, 0.8, 1 }, slide = 'HitEarth', moving = 'event:/SFX/march',
        death = {
            weights = { 0.4, 0.8, 1 }, flyWeights = { 0.5, 1 }, flyProbability = 0.5, stays = { 6, 8 },
            speeds = { 4, 6 }, angles = { 50, 65 }, spread = 20, gravity = 9.8, slide = 3, stains = { 'Fallen' },
            sink = { after = 4, time = 2, depth = 0.05 }, lastSink = { time = 1.5, depth = 0.5 },
        },
    }
    for name, value in pairs(ownValues) do record[name] = value end
    return record
end

local meshes = {
    -- A rifleman.
    [1] = soldier { points = { 101, 102, 103 } },
    -- A tank.
    [2] = vehicle {
        type = Unit.tank, meshes = { { 'TankHull', Mesh.body }, { 'TankTurret', Mesh.turret } }, turrets = { [1] = 'Turret' },
        points = { 201, 202, 203, 204, 205, 206 },
        clips = {
            [Clip.idle] = 'Idle', [Clip.wait] = 'LookAround', [Clip.slow] = 'Drive', [Clip.brake] = 'Brake',
            [Clip.drive] = 'Drive', [Clip.driveLeft] = 'DriveLeft', [Clip.driveRight] = 'DriveRight',
            [Clip.fire] = 'Fire', [Clip.fireLeft] = 'FireLeft', [Clip.fireRight] = 'FireRight', [Clip.fireBack] = 'FireBack',
            [Clip.wreck] = 'Wreck', [Clip.wreckAside] = 'WreckLeft', [Clip.wreckAsideEnd] = 'WreckLeft', [Clip.wreckNose] = 'WreckNose',
        },
        death = wreck {
            weights = { 0.45, 0.75, 1 }, dark = { 0.3, 0.3, 0.3 }, shakes = { 0.1, 0.1, 0.1 },
            turret = 'TurretSmoke', speeds = { 7, 9 }, angles = { 70, 82 }, spread = 40, gravity = 12, slide = 2,
        },
    },
    -- A field gun with its two gunners.
    [3] = {
        type = Unit.towedGun, meshes = { { 'FieldGun', Mesh.body } }, truckArmy = 4, isTowedBackwards = true, reloads = true,
        acceleration = 1, turn = 40, fightTurn = 30, size = 1.3, repulsion = 1.2, mass = 5, scale = SCALE, effectScale = 1,
        points = { 301, 302, 303, 304, 305, 306, 307 }, crew = { [Slot.crewLeft] = 5, [Slot.crewRight] = 5 },
        clips = {
            [Clip.idle] = 'Idle', [Clip.fire] = 'Fire', [Clip.wreck] = 'Wreck',
            [Clip.unfold] = 'Unfold', [Clip.fold] = 'Fold', [Clip.folded] = 'Folded',
        },
        shotDust = 'ShotDust', damaged = 'HurtSmoke', death = wreck(),
    },
    -- The truck of a field gun.
    [4] = vehicle {
        type = Unit.truck, meshes = { { 'Truck', Mesh.body } },
        acceleration = 3, turn = 110, fightTurn = 110, size = 1.2, repulsion = 1.2, mass = 4,
        points = { 401, 402, 404, 405, 406 }, clips = TRUCK_CLIPS, body = { 4.2, 2, 2 },
    },
    -- A gunner.
    [5] = soldier { points = { 501 } },
    -- A self-propelled gun with its two gunners.
    [6] = vehicle {
        type = Unit.gunCarriage, meshes = { { 'SelfPropelledGun', Mesh.body } }, reloads = true,
        points = { 601, 602, 603, 604, 605, 606, 607, 608 }, crew = { [Slot.crewLeft] = 5, [Slot.crewRight] = 5 },
    },
    -- A tank destroyer with a gun.
    [7] = vehicle { type = Unit.tankDestroyer, meshes = { { 'TankDestroyer', Mesh.body } }, points = { 701, 702, 703, 704, 705, 706 } },
    -- A tank destroyer with a rack of rockets.
    [8] = vehicle {
        type = Unit.tankDestroyer, meshes = { { 'RocketCarrier', Mesh.body } }, reloads = true,
        points = { 802, 803, 804, 805, 806, 810, 811, 812, 813, 814, 815, 816, 817 },
    },
    -- The car that builds bases.
    [9] = vehicle {
        type = Unit.baseCar, meshes = { { 'Truck', Mesh.body } },
        points = { 401, 402, 403, 404, 405, 406 }, clips = TRUCK_CLIPS, body = { 4.2, 2, 2 },
    },
    -- An officer with a radio.
    [10] = soldier {
        type = Unit.officer, meshes = { { 'RiflemanOfficer', Mesh.body } },
        points = { 102, 104 }, attachments = { 1 }, scale = SCALE * 1.15,
        clips = { [Clip.idle] = 'Stand', [Clip.drive] = 'Run', [Clip.fire] = 'Shoot' },
    },
    -- The tank of an officer.
    [11] = vehicle {
        type = Unit.officer, meshes = { { 'TankHullOfficer', Mesh.body }, { 'TankTurretOfficer', Mesh.turret } },
        turrets = { [1] = 'Turret' }, points = { 202, 207 }, scale = SCALE * 1.15,
    },
}

-- Each side has its own meshes, which are painted in its colours. Their names end with these words.
local COLOURS = { [Side.own] = 'Own', [Side.enemy] = 'Enemy', [Side.ally] = 'Ally', [Side.nobody] = 'Nobody' }

-- Returns a copy of a figure with the meshes and the crew of a side.
local function forSide(mesh, side)
    local record = {}
    for name, value in pairs(mesh) do record[name] = value end
    record.meshes = {}
    for i, part in ipairs(mesh.meshes) do
        local name, kind = part[1], part[2]
        record.meshes[i] = { name .. COLOURS[side], kind }
    end
    record.crew = mesh.crew and {}
    for slot, army in pairs(mesh.crew or {}) do record.crew[slot] = side * 100 + army end
    record.truckArmy = mesh.truckArmy and side * 100 + mesh.truckArmy
    return record
end

-- Add each figure for each side, but officers only once, because they have colours of their own. The player's side has the number 0, so its
-- figure replaces the original one. It comes last, because the others are copied from the original.
for id = 1, #meshes do
    if meshes[id].type ~= Unit.officer then
        for side = Side.nobody, Side.own, -1 do meshes[side * 100 + id] = forSide(meshes[id], side) end
    end
end

return meshes
