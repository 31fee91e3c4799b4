-- What resource ids stand for. Whatever somebody holds on to (projectiles, smoke, rings, bars) has no life of its own and no category; the rest goes by itself.
local Pool = require('GameData.Kinds').Pool

local HOTFIX = 'assets/trelm/hotfixresources/'
local BATTLE, BUILDINGS, SIGNS = HOTFIX .. 'effects/battle/', HOTFIX .. 'buildings/', HOTFIX .. 'prefabs/signs/'

local resources = {}

-- An effect has a fine form as well, which the client asks for by the ending "_hd". Both are the same here.
local function add(name, path, record)
    record.path = path .. '.prefab'
    resources[name], resources[name .. '_hd'] = record, record
end

-- Lasts for some seconds. A battle uses each by the dozen: in a pool that all share they would be destroyed and made anew all the time.
local function effect(name, life, file) add(name, BATTLE .. (file or name:lower()), { pool = Pool.own, most = 64, life = life, category = 1 }) end

-- Stays until it is given back.
local function kept(name, file, folder) add(name, (folder or BATTLE) .. (file or name:lower()), { pool = Pool.own, most = 64, life = 0, category = 0 }) end
local function sign(name) add(name, SIGNS .. name:lower(), { pool = Pool.own, most = 100, life = 0, category = 0 }) end

effect('MuzzleRifle', 0.5)
effect('MuzzleCannon', 1.5)
effect('MuzzleHowitzer', 2)
effect('ShotDust', 1)
effect('Ricochet', 1)
effect('HitSoldier', 0.8)
effect('HitEarth', 0.8)
effect('HitVehicle', 1.5)
effect('HitGround', 2)
effect('HitBuilding', 2)
effect('Explosion', 3)
effect('Wreck', 8)
effect('Crater', 10)
effect('CraterLarge', 10)
effect('Burnt', 16)
effect('Fallen', 14)
effect('Exhaust', 1.5)
effect('Healing', 2)

kept 'DrivingDust'
kept 'HurtSmoke'
kept('TurretSmoke', 'smokeagony')
kept 'Tracer'
kept 'Shell'
kept 'Rocket'
kept 'Grenade'

-- The client knows these by name.
kept('Battle_ColliderInstanced', 'collider')
effect('FX_Army_Teleport_01', 2, 'arrival')
effect('FX_Army_Teleport_Infantry', 1, 'teleport')
effect('FX_Army_Teleport_Tank', 1, 'teleport')
for _, name in ipairs {
    'TroopHeadBarRoot', 'TroopHeadBarBattle', 'TroopHeadBarSelected', 'TroopHeadBarReloading', 'TroopHeadBarBunkerHp', 'TroopHeadBarRally', 'TroopHeadBarName',
    'ArmyHp', 'ArmyLv', 'ArmyHpUpFx', 'BuildingHp',
} do sign(name) end
add('FX_HeadBarBurn', SIGNS .. 'burn', { pool = Pool.effect, most = 0, life = 1, category = 0 })
add('FX_HeadBarSelectBurn', SIGNS .. 'burn', { pool = Pool.effect, most = 0, life = 1, category = 0 })

-- How damage rises.
for _, number in ipairs { 'Fast', 'Normal', 'Break', 'Skill', 'Heal', 'Troop', 'TroopSkill', 'TroopHeal' } do sign('Number' .. number) end

-- Marks on the ground around what is chosen, and what it attacks.
kept('FX_Army_Selected_02', 'selectedtroop')
kept('FX_Army_Selected_02_R', 'attackedtroop')
kept('FX_Army_Selected_Arrow', 'selectedarrow')
kept('FX_Army_Selected_Arrow_R', 'attackedarrow')
kept('FX_Army_Selected_03', 'selectedfigure')
kept('FX_Army_Selected_03_R', 'attackedfigure')
kept('Artillery_Attack_Range', 'gunrange')

-- What infantry and guns dig.
kept('Pb_Building_SoldierFortress_All', 'bunker', BUILDINGS)
effect('FX_SoldierFortres_Building_Up', 2, 'earthworks')
effect('FX_SoldierFortres_Building_Down', 2, 'dustring')
effect('Pb_Infantry_FireDeath_01', 3, 'bunkerexplosion')
effect('Pb_Infantry_FireDeath_02', 3, 'explosion')
kept('Pb_Building_Emplacement_01', 'emplacement', BUILDINGS)
kept('FX_Artillery_Building', 'digging')
effect('FX_Artillery_Building_over', 2, 'dustring')
effect('FX_Artillery_Building_down', 2, 'dustring')

kept('Depot', 'depot', BUILDINGS)
kept('DepotFalling', 'depotfalling', BUILDINGS)
kept('DepotFallen', 'depotfallen', BUILDINGS)
kept('Village', 'village', BUILDINGS)

return resources
