-- Figures: what they are made of, how they move, and how they end. Points and attachments have rows of their own.
local Kinds = require 'GameData.Kinds'
local Unit, Mesh, Slot, Clip = Kinds.Unit, Kinds.Mesh, Kinds.Slot, Kinds.Clip

return {
    -- a rifleman
    [1] = {
        type = Unit.infantry, meshes = { { 'Rifleman', Mesh.body } },
        acceleration = 4, turn = 360, fightTurn = 360, size = 0.5, repulsion = 1, mass = 1, scale = 1, effectScale = 0.6,
        points = { 101, 102, 103 }, attachments = { 1 },
        clips = {
            [Clip.stand] = 'Stand', [Clip.lookAround] = 'LookAround', [Clip.run] = 'Run', [Clip.walk] = 'Walk', [Clip.aim] = 'Aim', [Clip.shoot] = 'Shoot',
            [Clip.hold] = 'Hold', [Clip.lower] = 'Lower', [Clip.throw] = 'Throw', [Clip.reload] = 'Reload', [Clip.fall] = 'Fall', [Clip.fly] = 'Fly', [Clip.slide] = 'Slide',
        },
        stances = { 1, 0, 0 }, slide = 'Dust',
        death = { weights = { 1 }, flyWeights = { 1 }, flyProbability = 0.5, stays = { 4, 6 }, speeds = { 4, 6 }, angles = { 50, 65 }, spread = 20, gravity = 9.8, slide = 3 },
    },
    -- a tank
    [2] = {
        type = Unit.tank, meshes = { { 'TankHull', Mesh.body }, { 'TankTurret', Mesh.turret } }, turrets = { [1] = 'Turret' },
        acceleration = 2, turn = 60, fightTurn = 40, size = 2, repulsion = 1.5, mass = 10, scale = 1, effectScale = 1,
        points = { 201, 202, 203, 204, 205 },
        clips = {
            [Clip.idle] = 'Idle', [Clip.drive] = 'Drive', [Clip.driveLeft] = 'DriveLeft', [Clip.driveRight] = 'DriveRight', [Clip.brake] = 'Brake',
            [Clip.fire] = 'Fire', [Clip.wreck] = 'Wreck',
        },
        body = { 3.9, 2.3, 1.7 }, smoke = { start = 'Smoke', run = 'Dust', stop = 'Smoke' }, shotDust = 'Dust', damaged = 'Smoke',
        death = {
            weights = { 1 }, dark = { 0.3 }, shakes = { 0.1 }, stays = { 8 }, effects = { 'Explosion' }, laterEffects = { 'Smoke' }, stains = { 'Dust' }, turret = 'Smoke',
            speeds = { 7, 9 }, angles = { 70, 85 }, spread = 40, gravity = 9.8, slide = 2, sink = { after = 5, time = 3, depth = 0.5 }, lastSink = { time = 2, depth = 2 },
        },
    },
    -- a field gun with its two gunners
    [3] = {
        type = Unit.towedGun, meshes = { { 'FieldGun', Mesh.body } }, truckArmy = 4, reloads = true,
        acceleration = 1, turn = 40, fightTurn = 30, size = 1.6, repulsion = 1.2, mass = 5, scale = 1, effectScale = 1,
        points = { 301, 302, 303, 304, 305, 306 }, crew = { [Slot.crewLeft] = 5, [Slot.crewRight] = 5 },
        clips = { [Clip.idle] = 'Idle', [Clip.fire] = 'Fire', [Clip.unfold] = 'Unfold', [Clip.fold] = 'Fold', [Clip.folded] = 'Folded', [Clip.wreck] = 'Wreck' },
        shotDust = 'Dust', damaged = 'Smoke',
        death = { weights = { 1 }, dark = { 0.3 }, shakes = { 0.1 }, stays = { 6 }, effects = { 'Explosion' }, sink = { after = 4, time = 3, depth = 1.5 } },
    },
    -- its truck
    [4] = {
        type = Unit.truck, meshes = { { 'Truck', Mesh.body } },
        acceleration = 3, turn = 80, fightTurn = 80, size = 1.8, repulsion = 1.2, mass = 4, scale = 1, effectScale = 1,
        points = { 401, 402 }, clips = { [Clip.idle] = 'Idle', [Clip.drive] = 'Drive', [Clip.brake] = 'Brake', [Clip.wreck] = 'Wreck' },
        smoke = { start = 'Smoke', run = 'Dust', stop = 'Smoke' },
        death = { weights = { 1 }, dark = { 0.3 }, shakes = { 0.1 }, stays = { 6 }, effects = { 'Explosion' }, sink = { after = 4, time = 3, depth = 1.5 } },
    },
    -- a gunner
    [5] = {
        type = Unit.infantry, meshes = { { 'Rifleman', Mesh.body } },
        acceleration = 4, turn = 360, fightTurn = 360, size = 0.5, repulsion = 1, mass = 1, scale = 1, effectScale = 0.6,
        points = { 501 }, clips = { [Clip.stand] = 'Stand', [Clip.run] = 'Run', [Clip.fall] = 'Fall' }, death = { weights = { 1 }, stays = { 4 } },
    },
}
