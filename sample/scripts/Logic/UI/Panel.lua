-- The base class of all panels. The script of a panel extends it and returns the new class.
local Class = require 'Utils.Class'
local Events = require 'Logic.UI.Events'
local Panels = require 'Logic.UI.Panels'
local Texts = require 'Utils.Texts'

local Panel = Class()

-- Creates the class of a panel. The table `texts` contains the key of the text for each label, by the label's name in the view.
function Panel.Extend(texts)
    local class = Class(Panel)
    class.texts = texts
    return class
end

function Panel:OnInit()
    if self.View.Close then self:OnClick('Close', self.Close) end
    -- Reading a control that the template does not name is a mistake, so raise an error in place of returning nil.
    setmetatable(self.View, {
        __index = function(_, name) error(("the outlet of '%s' has no '%s'"):format(self.ltName, name), 2) end,
    })
end

function Panel:OnOpen()
    for label, key in pairs(self.texts) do self.View[label].text = Texts.Get(key) end
end

function Panel:Close() Panels.Close(self.ltName) end

-- Calls a method of the panel when the player touches a control of its view.
function Panel:OnClick(control, method)
    Events.OnClick(self.View[control], function() method(self) end)
end

return Panel
