-- Skills of officers, each with the figures that act it out.
local Kinds = require 'GameData.Kinds'

return {
    -- a salvo on the target. The clip is a number in the texture of its figure; the damage is this figure's share.
    [1] = {
        figures = {
            ['1_1'] = {
                mesh = 3, place = Kinds.SkillPlace.target, clip = 1, fireDelay = 0.4, hitDelay = 0.8, damageDelay = 0.9, damage = 1,
                appears = { 0, 0.5 }, leaves = { 3, 3.5 }, at = { 0, 0, -4 }, flash = 'MuzzleHowitzer', hurt = 'HitVehicle', dirt = 'HitGround', throws = true,
                bullet = Kinds.Bullet.arc, trail = 'Shell', params = { 35, 50, -20 }, miss = { 2, 2, 15 },
            },
        },
    },
}
