-- The client reports here what happens to each panel. The panel's own function of the same name is then called, if there is one.
local Panels = require 'Logic.UI.Panels'

local LuaPanelUtil = {}
local panels = {}

local function tell(id, event, ...)
    local panel = panels[id]
    if panel and panel[event] then return panel[event](panel, ...) end
end

function LuaPanelUtil.OnInit(id, panel)
    panels[id] = panel
    tell(id, 'OnInit')
end

function LuaPanelUtil.OnOpen(id)
    LuaAssistantKivuUtil.DoTween(panels[id].gameObject, true)
    LuaPanelUtil.Refresh(id)
end

-- Calls the panel's OnOpen again, for example after a change of the language.
function LuaPanelUtil.Refresh(id) tell(id, 'OnOpen', Panels.Argument(id)) end

function LuaPanelUtil.OnClose(id, isDelayed, isDestroyed) tell(id, 'OnClose', isDelayed, isDestroyed) end
function LuaPanelUtil.OnDelayClose(id) tell(id, 'OnDelayClose') end

function LuaPanelUtil.OnDestroy(id)
    tell(id, 'OnDestroy')
    panels[id] = nil
end

function LuaPanelUtil.OnBack(id) return tell(id, 'OnBack') end

-- Called when the login on a desktop has downloaded the list of servers.
function LuaPanelUtil.OpenServerSelectPanel(list) Panels.Open('Servers', list) end

return LuaPanelUtil
