-- The base of every panel. A panel's script extends it and returns the result.
local Class = require 'Utils.Class'
local Events = require 'Logic.UI.Events'
local Panels = require 'Logic.UI.Panels'
local Texts = require 'Utils.Texts'

local Panel = Class()

-- The texts are labels of the view with the keys of what they say.
function Panel.Extend(texts)
    local class = Class(Panel)
    class.texts = texts
    return class
end

function Panel:OnInit()
    if self.View.Close then self:OnClick('Close', self.Close) end
    setmetatable(self.View, { __index = function(_, name) error(("the outlet of '%s' names no '%s'"):format(self.ltName, name), 2) end })
end

function Panel:OnOpen()
    for label, key in pairs(self.texts) do self.View[label].text = Texts.Get(key) end
end

function Panel:Close() Panels.Close(self.ltName) end

-- Calls a method of the panel when a control of the view is touched.
function Panel:OnClick(control, method)
    Events.OnClick(self.View[control], function() method(self) end)
end

return Panel
