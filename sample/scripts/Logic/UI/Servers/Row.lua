-- A row in the list of servers.
local Class = require 'Utils.Class'
local Events = require 'Logic.UI.Events'

local Row = Class()

function Row:Show(server, onChoose)
    self.View.Name.text = server.name
    self.View.Address.text = server.address
    Events.OnClick(self.View.Choose, onChoose)
end

return Row
