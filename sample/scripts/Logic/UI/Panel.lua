-- The base of every panel. A panel's script extends it and returns the result.
local Events = require 'Logic.UI.Events'
local Panels = require 'Logic.UI.Panels'
local Texts = require 'Utils.Texts'

local CLICK = 'event:/UI/UI_click_normal'

local Panel = {
    -- Labels of the view by the key of their text.
    texts = {},
}
Panel.__index = Panel

function Panel.Extend(texts)
    local class = setmetatable({ texts = texts }, Panel)
    class.__index = class
    return class
end

-- The client makes an instance for each panel that it loads.
function Panel.New(class) return setmetatable({}, class) end

function Panel:OnInit()
    local close = self.View.Close
    if close then self:OnClick('Close', self.Close) end
end

function Panel:OnOpen()
    for label, key in pairs(self.texts) do self.View[label].text = Texts.Get(key) end
end

function Panel:Close() Panels.Close(self.ltName) end

-- Calls a method of the panel when a control of the view is touched.
function Panel:OnClick(control, method)
    Events.OnClick(self.View[control], function()
        AudioManager.Instance:Play2D(CLICK, false, 1)
        method(self)
    end)
end

return Panel
