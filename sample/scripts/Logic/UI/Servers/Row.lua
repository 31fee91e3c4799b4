-- One server to choose.
local Events = require 'Logic.UI.Events'

local Row = {}
Row.__index = Row

function Row.New() return setmetatable({}, Row) end

function Row:Show(server, onChoose)
    self.View.Name.text = server.name
    self.View.Address.text = server.address
    Events.OnClick(self.View.Choose, onChoose)
end

return Row
