-- Returns a row of a table in GameData, or nil. The client accepts a missing row and asks for it again and again, so the mistake is
-- reported here, and only once.

-- The missing rows that have already been reported.
local reported = {}

return function(tableName, id)
    local row = require('GameData.' .. tableName)[id]
    local key = tableName .. '.' .. id
    if not row and not reported[key] then
        reported[key] = true
        DebugUtil.LogE(("GameData.%s has no '%s'."):format(tableName, id))
    end
    return row
end
