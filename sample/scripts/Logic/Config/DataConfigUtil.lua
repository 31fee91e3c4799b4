-- Answers the client's questions about figures.
local Armies = require 'GameData.Armies'
local Meshes = require 'GameData.Meshes'

local DataConfigUtil = {}

function DataConfigUtil.GetConfigDataCombatUnitType(mesh) return Meshes[mesh].type end

-- The client passes the army as a text, and then its owner, who makes no difference here.
function DataConfigUtil.GetConfigDataCombatUnitArmyMeshId(army) return Armies[tonumber(army)].meshes[1] end

-- The sounds are part of the weapons in GameData/Weapons, so there are none to add here.
function DataConfigUtil.GetCombatUnitWeaponSoundPath() end

return DataConfigUtil
