-- Kinds of armies: their weapons, their figures, and how fast they recover, in percent of the full hit points per second.
-- The speed is in units of the world per second. It is used for marches in scenes without a server, and when the figures of a standing army
-- move to their positions. In the war, armies march at the speed in server/game/war/ArmyKind.cs.
-- Armies with a value "ready" need this number of seconds to get ready for a fight.
local Side = require('GameData.Kinds').Side

local armies = {
    -- Riflemen with hand grenades.
    [1] = {
        icon = 'Kind_Rifle', population = 1, recover = 0.4, garrisonRecover = 1, meshes = { 1 }, speed = 2, weapon = 1, secondWeapon = 2,
    },
    -- Tanks.
    [2] = { icon = 'Kind_Tank', population = 4, recover = 0.2, garrisonRecover = 0.5, meshes = { 2 }, speed = 2.2, weapon = 3 },
    -- Field guns.
    [3] = { icon = 'Kind_Gun', population = 3, recover = 0.2, garrisonRecover = 0.8, meshes = { 3 }, speed = 2.2, weapon = 4, ready = 5 },
    -- Trucks that tow field guns.
    [4] = { icon = 'Kind_Gun', population = 1, recover = 0.2, garrisonRecover = 0.5, meshes = { 4 }, speed = 2.2 },
    -- Gunners, who serve the guns.
    [5] = { icon = 'Kind_Rifle', population = 1, recover = 0.4, garrisonRecover = 1, meshes = { 5 }, speed = 2 },
    -- Self-propelled guns.
    [6] = { icon = 'Kind_Howitzer', population = 4, recover = 0.2, garrisonRecover = 0.5, meshes = { 6 }, speed = 1.8, weapon = 4 },
    -- Tank destroyers with a gun.
    [7] = { icon = 'Kind_Hunter', population = 4, recover = 0.2, garrisonRecover = 0.5, meshes = { 7 }, speed = 2.2, weapon = 3 },
    -- Tank destroyers with a rack of rockets.
    [8] = { icon = 'Kind_Rocket', population = 4, recover = 0.2, garrisonRecover = 0.5, meshes = { 8 }, speed = 2.2, weapon = 5 },
    -- Cars that build bases.
    [9] = { icon = 'Kind_Tank', population = 2, recover = 0.2, garrisonRecover = 0.5, meshes = { 9 }, speed = 2, weapon = 1 },
}

-- Add the same armies for the other sides, whose figures have other colours. Their ids are 100 higher for each side: the enemy (side 1) has
-- the armies 101, 102 and so on.
local kindCount = #armies
for _, side in ipairs { Side.enemy, Side.ally, Side.nobody } do
    for id = 1, kindCount do
        local ownArmy, army = armies[id], {}
        for name, value in pairs(ownArmy) do army[name] = value end
        army.meshes = {}
        for i, mesh in ipairs(ownArmy.meshes) do army.meshes[i] = side * 100 + mesh end
        armies[side * 100 + id] = army
    end
end

return armies
