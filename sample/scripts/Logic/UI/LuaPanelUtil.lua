-- The client reports here what happens to each panel. The panel's own function of the same name is then called, if there is one.
local Panels = require 'Logic.UI.Panels'

local LuaPanelUtil = {}
-- The scripts of all panels that exist, by their ids.
local panels = {}

-- Calls a function of the panel, if the panel has it.
local function callPanel(id, functionName, ...)
    local panel = panels[id]
    if panel and panel[functionName] then return panel[functionName](panel, ...) end
end

function LuaPanelUtil.OnInit(id, panel)
    panels[id] = panel
    callPanel(id, 'OnInit')
end

function LuaPanelUtil.OnOpen(id)
    LuaAssistantKivuUtil.DoTween(panels[id].gameObject, true)
    LuaPanelUtil.Refresh(id)
end

-- Calls the panel's OnOpen again, for example after a change of the language.
function LuaPanelUtil.Refresh(id) callPanel(id, 'OnOpen', Panels.Argument(id)) end

function LuaPanelUtil.OnClose(id, isDelayed, isDestroyed) callPanel(id, 'OnClose', isDelayed, isDestroyed) end
function LuaPanelUtil.OnDelayClose(id) callPanel(id, 'OnDelayClose') end

function LuaPanelUtil.OnDestroy(id)
    callPanel(id, 'OnDestroy')
    panels[id] = nil
end

function LuaPanelUtil.OnBack(id) return callPanel(id, 'OnBack') end

-- Called when the login on a desktop has downloaded the list of servers.
function LuaPanelUtil.OpenServerSelectPanel(list) Panels.Open('Servers', list) end

return LuaPanelUtil
