-- Translates a text that was written into a scene or template: its key is "ConstantText#simplified_chinese#" and the text itself.
local texts = require 'GameData.ConstantTexts'
local Texts = require 'Utils.Texts'

local UIConstantTextCtrl = {}
UIConstantTextCtrl.__index = UIConstantTextCtrl

function UIConstantTextCtrl.New() return setmetatable({}, UIConstantTextCtrl) end

function UIConstantTextCtrl:OnInit(keys)
    local row = keys and texts[keys[1]]
    local label = self.Controller:GetControl(UILabel)
    if row and label then label.text = Texts.Pick(row) end
end

return UIConstantTextCtrl
