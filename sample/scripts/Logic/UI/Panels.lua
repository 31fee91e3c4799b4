-- Opens and closes panels by their names, and knows their order.
local Known = require 'Utils.Known'
local Texts = require 'Utils.Texts'

local definitions = Known('the table of panels', require 'GameData.Panels')

-- Panels over a map lie below the screens, because a screen covers the map until the player can see it.
local LAYER_DEPTH = { map = 0, screen = 100, window = 300, dialog = 600, hint = 900 }
local PANEL_DEPTH = 30

local Panels = {}
local arguments = {}

-- The names of the open panels from the back to the front, and the height of each in this order.
local open, heights = {}, {}

function Panels.Register()
    for name, panel in pairs(definitions) do LuaAssistantCommonUtil.AddPanelName(panel.id, name) end
end

local function forget(name)
    for i = #open, 1, -1 do
        if open[i] == name then table.remove(open, i) end
    end
end

local function closeAll(layer)
    for i = #open, 1, -1 do
        if definitions[open[i]].layer == layer then Panels.Close(open[i]) end
    end
end

-- Called when the player can see the map.
function Panels.CloseScreens() closeAll 'screen' end

-- Opens a panel in front of its layer, and passes the argument to its OnOpen. A screen replaces all screens and maps.
function Panels.Open(name, argument)
    local panel = definitions[name]
    local depth = LAYER_DEPTH[panel.layer] or error(("the table of panels puts '%s' into a layer '%s'"):format(name, panel.layer), 2)
    forget(name)
    if panel.layer == 'screen' then
        closeAll 'screen'
        closeAll 'map'
    end
    local place = #open
    while place > 0 and LAYER_DEPTH[definitions[open[place]].layer] > depth do place = place - 1 end
    heights[name] = (heights[open[place]] or 0) + 1
    table.insert(open, place + 1, name)
    arguments[panel.id] = argument
    LuaAssistantCommonUtil.OpenPanel(panel.id, depth + heights[name] * PANEL_DEPTH, nil)
end

function Panels.Argument(id) return arguments[id] end

-- Closes a panel, after a number of seconds if there is one.
function Panels.Close(name, delay)
    forget(name)
    LuaAssistantCommonUtil.ClosePanel(definitions[name].id, false, delay or 0)
end

function Panels.IsOpen(name)
    local panel = definitions[name]
    for _, each in ipairs(open) do
        if definitions[each] == panel then return true end
    end
    return false
end

-- Called before the scripts end. Otherwise the client would keep the panels open.
function Panels.CloseAll()
    LuaAssistantCommonUtil.ClearDelayClosePanels()
    for _, panel in pairs(definitions) do LuaAssistantCommonUtil.ClosePanel(panel.id, true, 0) end
    LuaAssistantCommonUtil.ClearPanelNames()
    open = {}
end

-- Updates the texts of all open panels.
function Panels.Refresh()
    local LuaPanelUtil = luaEntityAdminInst.LuaPanelUtil
    for _, name in ipairs(open) do LuaPanelUtil.Refresh(definitions[name].id) end
end

-- Called for the back key. Closes the panel in front, unless its OnBack returns true. A screen or a map asks whether to quit the game.
function Panels.Back()
    local name = open[#open]
    if not name then return end
    local panel = definitions[name]
    if luaEntityAdminInst.LuaPanelUtil.OnBack(panel.id) then return end
    if panel.layer ~= 'screen' and panel.layer ~= 'map' then return Panels.Close(name) end
    Panels.Open('Dialog', {
        title = Texts.Get 'QuitTitle', text = Texts.Get 'QuitText',
        no = Texts.Get 'Stay', yes = Texts.Get 'Quit', onYes = LuaAssistantCommonUtil.QuitGame,
    })
end

return Panels
