-- Lets developers choose a server. The login has downloaded the list, which has a name and an address in each line.
local Panel = require 'Logic.UI.Panel'
local Panels = require 'Logic.UI.Panels'
local Session = require 'Logic.Session'

local Servers = Panel.Extend { Title = 'Servers' }

local function parse(list)
    local servers = {}
    for name, address in list:gmatch '([^\r\n|]+)|([^\r\n|]+)' do
        servers[#servers + 1] = { name = name, address = address }
    end
    return servers
end

function Servers:OnOpen(list)
    Panel.OnOpen(self)
    local servers = parse(list)
    -- The client counts the rows from 0. With "true", the list begins at the top.
    self.View.List:InitDynamicScroll(#servers, function(cell, index)
        local server = servers[index + 1]
        LuaAssistantCommonUtil.GetLuaBehaviourTable(cell):Show(server, function() self:Choose(server) end)
    end, true)
end

function Servers:Choose(server)
    Session.ChooseServer(server)
    self:Close()
    -- The login shows the chosen server only when it opens.
    Panels.Open 'Login'
end

return Servers
