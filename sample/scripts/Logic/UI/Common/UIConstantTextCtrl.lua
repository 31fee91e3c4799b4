-- Translates a text that is written in a scene or template. Its key is "ConstantText#simplified_chinese#", followed by that text.
local translations = require 'GameData.ConstantTexts'
local Class = require 'Utils.Class'
local Texts = require 'Utils.Texts'

local UIConstantTextCtrl = Class()

function UIConstantTextCtrl:OnInit(keys)
    local row = keys and translations[keys[1]]
    local label = self.Controller:GetControl(UILabel)
    if row and label then label.text = Texts.Pick(row) end
end

return UIConstantTextCtrl
