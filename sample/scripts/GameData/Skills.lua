-- The skills of officers, each with the figures that perform it. The last figure's hit also shows the deaths.
-- A clip is an index in the animation texture of the figure. The damage is the share that this figure does. Times are in seconds from the
-- beginning of the skill.
local Kinds = require 'GameData.Kinds'
local Place, Bullet, Number = Kinds.SkillPlace, Kinds.Bullet, Kinds.Number

local OFFICER, TANK = 10, 11
local AIM, FIRE = 4, 6

return {
    -- An officer calls for shells, and a tank joins in.
    [1] = {
        figures = {
            {
                mesh = OFFICER, place = Place.self, clip = AIM, fireDelay = 0.6, hitDelay = 1.1, damageDelay = 1.2, damage = 0.4, appears = { 0, 0.4 }, leaves = { 2.4, 2.9 }, at = { -2.6, 0, 3.2 },
                hurt = 'HitVehicle', dirt = 'HitGround', throws = true, number = Number.skill, miss = { 1.5, 1.5, 0 },
            },
            {
                mesh = TANK, place = Place.self, clip = FIRE, fireDelay = 0.9, hitDelay = 0, damageDelay = 0, damage = 0.6, appears = { 0, 0.4 }, leaves = { 2.4, 2.9 }, at = { 0.6, 0, 4 },
                flash = 'MuzzleCannon', hurt = 'HitVehicle', dirt = 'HitGround', throws = true, number = Number.skill, bullet = Bullet.arc, trail = 'Shell', params = { 25, 35, -20 }, miss = { 2, 2, 0 },
            },
        },
    },
    -- The wounded are healed.
    [2] = {
        figures = { { mesh = 0, place = Place.target, fireDelay = 0.1, hitDelay = 0, damageDelay = 0.7, damage = 0, appears = { 0, 0 }, leaves = { 0, 0 }, flash = 'Healing', number = Number.healed } },
    },
}
