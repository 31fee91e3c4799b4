-- Officers attack and heal. Then the camera rises: from far away, skills have the same effect but are not shown.
local Armies = require 'Logic.Armies'

local RIFLES, TANKS = 1, 2
local PLAYER, ENEMY = Field.PLAYER, Field.ENEMY
-- The ids of the player's armies, and of the only army of the enemy.
local ARMOUR, RIFLEMEN, MILITIA = 1, 2, 1
-- The skills of the officers, which are rows of GameData/Skills.
local STRIKE, HEAL = 1, 2
local NEAR, FAR = 1, 4    -- levels for the height of the camera
local HP = 400
local COOLDOWN = 10000    -- milliseconds

-- Returns the strength of eight figures that are badly wounded.
local function wounded()
    local hps = {}
    for figure = 1, 8 do hps[figure] = HP / 4 end
    return hps
end

Field.begin(NEAR, function()
    Field.appear(PLAYER, ARMOUR, TANKS, 4, 1, -2, '1st Armour', { hp = HP })
    Field.appear(PLAYER, RIFLEMEN, RIFLES, 8, 0, 1, 'Rifles', { hp = HP, hps = wounded() })
    Field.appear(ENEMY, MILITIA, RIFLES, 10, -3, -2, 'Militia', { hp = HP })
    Armies.Appoint(PLAYER, ARMOUR, 'Vera', STRIKE, COOLDOWN, COOLDOWN)
    Armies.Appoint(PLAYER, RIFLEMEN, 'Noor', HEAL, COOLDOWN, COOLDOWN)
    -- Each soldier of the militia loses 150 hit points, and two of them die: the figures 3 and 7.
    Field.after(1, function() Armies.Strike(PLAYER, ARMOUR, 'Vera', ENEMY, MILITIA, 150, { 3, 7 }) end)
    -- The riflemen heal themselves. Each of them gets 200 hit points back.
    Field.after(5, function() Armies.Heal(PLAYER, RIFLEMEN, 'Noor', PLAYER, RIFLEMEN, 200) end)
    Field.after(7, function()
        DataCacheUtil.SetCurCtrlCamDatas(FAR, MapMgr.Instance.MainCamera)
        Armies.Strike(PLAYER, ARMOUR, 'Vera', ENEMY, MILITIA, 150, { 1 })
    end)
    Field.after(8, function() DataCacheUtil.SetCurCtrlCamDatas(NEAR, MapMgr.Instance.MainCamera) end)
end)
