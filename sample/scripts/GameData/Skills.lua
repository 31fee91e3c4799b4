-- The skills of officers, each with the figures that perform it. Enemies fall when the last of these figures hits.
-- A clip is an index in the animation texture of the figure. The damage is the figure's share of the whole damage, from 0 to 1. Times are
-- in seconds from the beginning of the skill.
local Kinds = require 'GameData.Kinds'
local Place, Bullet, Number = Kinds.SkillPlace, Kinds.Bullet, Kinds.Number

-- Rows of GameData/Meshes.
local OFFICER = 10
local TANK = 11

-- Indices of clips.
local AIM = 4
local FIRE = 6

return {
    -- An officer calls for shells, and a tank joins in.
    [1] = {
        figures = {
            {
                mesh = OFFICER, place = Place.self, at = { -2.6, 0, 3.2 }, appears = { 0, 0.4 }, leaves = { 2.4, 2.9 },
                clip = AIM, fireDelay = 0.6, hitDelay = 1.1, damageDelay = 1.2, damage = 0.4,
                hurt = 'HitVehicle', dirt = 'HitGround', throws = true, number = Number.skill, miss = { 1.5, 1.5, 0 },
            },
            {
                mesh = TANK, place = Place.self, at = { 0.6, 0, 4 }, appears = { 0, 0.4 }, leaves = { 2.4, 2.9 },
                clip = FIRE, fireDelay = 0.9, hitDelay = 0, damageDelay = 0, damage = 0.6,
                flash = 'MuzzleCannon', hurt = 'HitVehicle', dirt = 'HitGround', throws = true, number = Number.skill, miss = { 2, 2, 0 },
                bullet = Bullet.arc, trail = 'Shell', params = { 25, 35, -20 },
            },
        },
    },
    -- The wounded are healed.
    [2] = {
        figures = {
            {
                -- This skill only shows an effect, without a figure.
                mesh = 0, place = Place.target, appears = { 0, 0 }, leaves = { 0, 0 },
                fireDelay = 0.1, hitDelay = 0, damageDelay = 0.7, damage = 0,
                flash = 'Healing', number = Number.healed,
            },
        },
    },
}
