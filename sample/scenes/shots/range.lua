-- A shooting range with four targets side by side. In front of each target, three figures shoot at it at the same time.
local Armies = require 'Logic.Armies'
local ArmyKinds = require 'GameData.Armies'
local Buildings = require 'Logic.Buildings'
local Side = require('GameData.Kinds').Side

local RIFLES, TANKS, HOWITZERS, DEPOT = 1, 2, 6, 2
local WIDTH, HP, DAMAGE = 64, 100000, 400
local PLAYER, ENEMY = 1, 2         -- the owners of the armies
local ONLY_FIGURE = 1              -- the number of the single figure in an army of the player
local FIRST_SHOT, PAUSE = 5, 3     -- seconds until the first shot, and between two shots
local SHOOTERS_AT, TARGETS_AT = 11, -7    -- their positions along x

-- The figures that shoot, with their position in the lane.
local SHOOTERS = { { kind = HOWITZERS, z = -2.4 }, { kind = TANKS, z = 0.4 }, { kind = RIFLES, z = 2.6 } }

-- The target of each lane, with the position of the lane.
local LANES = {
    { z = -13.5, kind = TANKS, count = 1 },
    { z = -4.5, kind = RIFLES, count = 5, isDugIn = true },
    { z = 4.5, isBuilding = true },
    { z = 13.5, kind = RIFLES, count = 6 },
}

local function after(seconds, call) LuaAssistantCommonUtil.CallDelay(call, seconds) end

local function appear(owner, id, kind, count, x, z)
    local figures = {}
    for i = 1, count do figures[i] = i end
    Armies.Appear {
        owner = owner, id = id, side = owner == PLAYER and Side.own or Side.enemy, kind = kind, x = x, z = z,
        facing = { owner == PLAYER and -1 or 1, 0 }, figures = figures, hp = HP,
    }
end

-- Calls a function for each figure that shoots, with the number of its lane, its target, the id of its army, and its row in SHOOTERS.
local function each(call)
    for lane, target in ipairs(LANES) do
        for i, shooter in ipairs(SHOOTERS) do call(lane, target, lane * 10 + i, shooter) end
    end
end

local round = 0

-- Lets all figures shoot. They hit in the first round, miss in the second, and so on.
local function fire()
    round = round + 1
    local isHit = round % 2 == 1
    each(function(lane, target, id, shooter)
        target.left = (target.left or HP) - (isHit and DAMAGE or 0)
        -- The only figure of a building has the number 0. In an army, shoot at the first figure. The id of the target is that of its lane.
        local targetFigure = target.isBuilding and 0 or 1
        Armies.Aim(PLAYER, id, ONLY_FIGURE, ENEMY, lane, targetFigure)
        Armies.Hit(PLAYER, id, {
            figure = ONLY_FIGURE, weapon = ArmyKinds[shooter.kind].weapon,
            targetOwner = ENEMY, targetId = lane, target = targetFigure, left = target.left,
        })
    end)
    after(PAUSE, fire)
end

World2D.InitHexgonMap(WIDTH, WIDTH, 2.5)
after(0.2, function()
    MapMgr.Instance:CreateMapArea()
    for lane, target in ipairs(LANES) do
        if target.isBuilding then
            Buildings.Appear {
                owner = ENEMY, id = lane, guild = ENEMY, kind = DEPOT, army = TANKS, x = TARGETS_AT, z = target.z, hp = HP, most = HP,
            }
        else
            appear(ENEMY, lane, target.kind, target.count, TARGETS_AT, target.z)
        end
        if target.isDugIn then Armies.UseBunker(ENEMY, lane, 'enter') end
    end
    each(function(lane, target, id, shooter)
        appear(PLAYER, id, shooter.kind, 1, SHOOTERS_AT, target.z + shooter.z)
        Armies.Fight(PLAYER, id, ENEMY, lane)
    end)
    after(FIRST_SHOT, fire)
end)
