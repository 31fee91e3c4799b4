-- Opens and closes panels by their names, and knows their order.
local Known = require 'Utils.Known'
local Texts = require 'Utils.Texts'

local definitions = Known('the table of panels', require 'GameData.Panels')

-- While a map is loading, the previous screen still covers it. This screen has to cover the panels of the map, too, so their layer is below
-- the screens.
local LAYER_DEPTH = { map = 0, screen = 100, window = 300, dialog = 600, hint = 900 }
local PANEL_DEPTH = 30

local Panels = {}
-- The argument with which each panel was opened, by the panel's id.
local arguments = {}

-- The names of the open panels from the back to the front.
local openNames = {}
-- The height of each panel, by its name. A panel is one higher than the one behind it.
local heights = {}

function Panels.Register()
    for name, panel in pairs(definitions) do LuaAssistantCommonUtil.AddPanelName(panel.id, name) end
end

local function forget(name)
    for i = #openNames, 1, -1 do
        if openNames[i] == name then table.remove(openNames, i) end
    end
end

local function closeAll(layer)
    for i = #openNames, 1, -1 do
        local name = openNames[i]
        if definitions[name].layer == layer then Panels.Close(name) end
    end
end

-- Closes all screens, so that the player sees the map behind them.
function Panels.CloseScreens() closeAll 'screen' end

-- Opens a panel as the foremost one of its layer, and passes the argument to its OnOpen. A screen replaces all screens and maps.
function Panels.Open(name, argument)
    local panel = definitions[name]
    local layerDepth = LAYER_DEPTH[panel.layer]
    if not layerDepth then error(("the table of panels has the unknown layer '%s' for '%s'"):format(panel.layer, name), 2) end
    forget(name)
    if panel.layer == 'screen' then
        closeAll 'screen'
        closeAll 'map'
    end
    -- Find the panel that will be directly behind this one, if there is any.
    local behind = #openNames
    while behind > 0 and LAYER_DEPTH[definitions[openNames[behind]].layer] > layerDepth do behind = behind - 1 end
    heights[name] = (heights[openNames[behind]] or 0) + 1
    table.insert(openNames, behind + 1, name)
    arguments[panel.id] = argument
    LuaAssistantCommonUtil.OpenPanel(panel.id, layerDepth + heights[name] * PANEL_DEPTH, nil)
end

-- Returns what the panel with this id was opened with.
function Panels.Argument(id) return arguments[id] end

-- Closes a panel, either at once or after a delay in seconds.
function Panels.Close(name, delay)
    forget(name)
    -- Hide the panel without destroying it.
    LuaAssistantCommonUtil.ClosePanel(definitions[name].id, false, delay or 0)
end

function Panels.IsOpen(name)
    local panel = definitions[name]
    for _, openName in ipairs(openNames) do
        if definitions[openName] == panel then return true end
    end
    return false
end

-- Called before the scripts end. Otherwise the client would keep the panels open.
function Panels.CloseAll()
    LuaAssistantCommonUtil.ClearDelayClosePanels()
    for _, panel in pairs(definitions) do LuaAssistantCommonUtil.ClosePanel(panel.id, true, 0) end
    LuaAssistantCommonUtil.ClearPanelNames()
    openNames = {}
end

-- Updates the texts of all open panels.
function Panels.Refresh()
    local LuaPanelUtil = luaEntityAdminInst.LuaPanelUtil
    for _, name in ipairs(openNames) do LuaPanelUtil.Refresh(definitions[name].id) end
end

-- Called for the back key. Closes the panel in front, unless its OnBack returns true. If the panel is a screen or a map, it stays open, and
-- a dialog asks the player whether to quit the game.
function Panels.Back()
    local name = openNames[#openNames]
    if not name then return end
    local panel = definitions[name]
    local isHandled = luaEntityAdminInst.LuaPanelUtil.OnBack(panel.id)
    if isHandled then return end
    if panel.layer ~= 'screen' and panel.layer ~= 'map' then return Panels.Close(name) end
    Panels.Open('Dialog', {
        title = Texts.Get 'QuitTitle',
        text = Texts.Get 'QuitText',
        no = Texts.Get 'Stay',
        yes = Texts.Get 'Quit',
        onYes = LuaAssistantCommonUtil.QuitGame,
    })
end

return Panels
