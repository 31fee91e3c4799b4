-- The field of small battles, whose scripts decide what happens, as a server would. It stands before them in their scenes.
local Armies = require 'Logic.Armies'
local Side = require('GameData.Kinds').Side

local WIDTH, NODE_RADIUS = 64, 2.5
local HP = 1000
-- until the map is there
local PAUSE = 0.2

-- the same battle each time
math.randomseed(5)

Field = {}

-- Seen from the middle of the picture: columns away from the camera are below 0, rows to the left are.
function Field.node(column, row) return WIDTH / 2 + column + (WIDTH / 2 + row) * WIDTH end

function Field.after(seconds, call) LuaAssistantCommonUtil.CallDelay(call, seconds) end

-- An army of so many figures, of the player (1) or his enemy (2), who face each other. What else an army may have goes along.
function Field.appear(owner, id, kind, count, column, row, name, more)
    local army = more or {}
    army.figures = {}
    for i = 1, count do army.figures[i] = i end
    army.owner, army.id, army.kind, army.name, army.node = owner, id, kind, name, Field.node(column, row)
    army.side, army.guild = owner == 1 and Side.own or Side.enemy, owner
    army.facing = army.facing or { owner == 1 and -1 or 1, 0 }
    army.hp, army.level = army.hp or HP, 2
    army.power = army.hp
    Armies.Appear(army)
end

-- Calls back once the map is there; the player looks from a height of 1 (near) to 5.
function Field.begin(height, call)
    require 'Logic.Session'.player.id = 1
    World2D.InitHexgonMap(WIDTH, WIDTH, NODE_RADIUS)
    Field.after(PAUSE, function()
        MapMgr.Instance:CreateMapArea()
        DataCacheUtil.SetCurCtrlCamDatas(height, MapMgr.Instance.MainCamera)
        call()
    end)
end
