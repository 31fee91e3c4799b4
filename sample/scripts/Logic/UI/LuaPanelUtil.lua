-- The client tells here of every step in a panel's life; the panel's own functions hear of it.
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

-- Shows all anew, as in another language.
function LuaPanelUtil.Refresh(id) tell(id, 'OnOpen', Panels.Argument(id)) end

function LuaPanelUtil.OnClose(id, isDelayed, isDestroyed) tell(id, 'OnClose', isDelayed, isDestroyed) end
function LuaPanelUtil.OnDelayClose(id) tell(id, 'OnDelayClose') end

function LuaPanelUtil.OnDestroy(id)
    tell(id, 'OnDestroy')
    panels[id] = nil
end

function LuaPanelUtil.OnBack(id) return tell(id, 'OnBack') end

-- The desktop login has fetched the list of servers.
function LuaPanelUtil.OpenServerSelectPanel(list) Panels.Open('Servers', list) end

return LuaPanelUtil
