-- The island: this screen brings its scene, asks the server for all that happens there, and leads back.
local Land = require 'Logic.Land'
local Music = require 'Logic.Music'
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'
local Session = require 'Logic.Session'
local War = require 'Logic.War'
local World = require 'Logic.World'

local SCENE = 'Isle'

local Map = Panel.Extend {}

-- The map's scene is up, or the server is there again.
local function enter()
    if not Panels.IsOpen 'Map' then return end
    MapMgr.Instance:CreateMapArea()
    if not World.Shown() then return end
    War.Clear()
    Session.Ask 'EnterMap'
end

World2D.OnWorldLoaded = World2D.OnWorldLoaded + enter

function Map:OnInit()
    Panel.OnInit(self)
    self:OnClick('Back', self.OnBack)
    Session.Listen(self, function(what) if what == 'player' then enter() end end)
end

function Map:OnOpen()
    Panel.OnOpen(self)
    Music.Play 'map'
    SceneLoadMgr.LoadMapScene(SCENE)
end

function Map:OnBack()
    Session.Send 'LeaveMap'
    War.Clear()
    SceneLoadMgr.LoadStartScene()
    Panels.Open 'Lobby'
    return true
end

return Map
