-- What the client asks about figures.
local Armies = require 'GameData.Armies'
local Meshes = require 'GameData.Meshes'

local DataConfigUtil = {}

function DataConfigUtil.GetConfigDataCombatUnitType(mesh) return Meshes[mesh].type end

-- The army comes as a text; every player has the same figures.
function DataConfigUtil.GetConfigDataCombatUnitArmyMeshId(army) return Armies[tonumber(army)].meshes[1] end

-- The weapons bring their own sounds.
function DataConfigUtil.GetCombatUnitWeaponSoundPath() end

return DataConfigUtil
