-- Makes the class of a panel or a part of one. The client calls its New for each object that the script leads.
local function new(class) return setmetatable({}, class) end

return function(base)
    local class = setmetatable({ New = new }, base)
    class.__index = class
    return class
end
