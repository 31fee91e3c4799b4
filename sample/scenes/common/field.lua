-- Functions for scenes with small battles. The script of the scene decides what happens, as a server would. It runs after this one.
local Armies = require 'Logic.Armies'
local Side = require('GameData.Kinds').Side

local WIDTH, NODE_RADIUS = 64, 2.5
local HP = 1000
-- Seconds until the map is ready.
local PAUSE = 0.2

-- Use a fixed seed, so that the battle is the same each time.
math.randomseed(5)

-- The ids of the two owners of armies and buildings.
Field = { PLAYER = 1, ENEMY = 2 }

-- Returns a node by its distance from the middle of the picture: `column` nodes towards the camera, and `row` nodes to the right.
function Field.node(column, row) return WIDTH / 2 + column + (WIDTH / 2 + row) * WIDTH end

-- Calls a function after some seconds.
function Field.after(seconds, call) LuaAssistantCommonUtil.CallDelay(call, seconds) end

-- Creates an army with a number of figures. Its id is its number among the armies of its owner. The armies of the player and of the enemy
-- face each other. The table `more` can contain other settings of the army.
function Field.appear(owner, id, kind, count, column, row, name, more)
    local army = more or {}
    army.figures = {}
    for i = 1, count do army.figures[i] = i end
    army.owner, army.id, army.kind, army.name, army.node = owner, id, kind, name, Field.node(column, row)
    army.side, army.guild = owner == Field.PLAYER and Side.own or Side.enemy, owner
    army.facing = army.facing or { owner == Field.PLAYER and -1 or 1, 0 }
    army.hp, army.level = army.hp or HP, 2
    army.power = army.hp
    Armies.Appear(army)
end

-- Creates the map and then calls a function. The height of the camera is a level from 1 (near) to 5 (far).
function Field.begin(height, call)
    require 'Logic.Session'.player.id = 1
    World2D.InitHexgonMap(WIDTH, WIDTH, NODE_RADIUS)
    Field.after(PAUSE, function()
        MapMgr.Instance:CreateMapArea()
        DataCacheUtil.SetCurCtrlCamDatas(height, MapMgr.Instance.MainCamera)
        call()
    end)
end
