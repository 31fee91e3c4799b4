-- Translates a text that was written into a scene or template: its key is "ConstantText#simplified_chinese#" and the text itself.
local texts = require 'GameData.ConstantTexts'
local Class = require 'Utils.Class'
local Texts = require 'Utils.Texts'

local UIConstantTextCtrl = Class()

function UIConstantTextCtrl:OnInit(keys)
    local row = keys and texts[keys[1]]
    local label = self.Controller:GetControl(UILabel)
    if row and label then label.text = Texts.Pick(row) end
end

return UIConstantTextCtrl
