-- Makes a table raise an error when somebody reads a name that it does not have. Otherwise a misspelt name would give nil, and the error
-- would appear elsewhere or not at all.
return function(title, names)
    return setmetatable(names, { __index = function(_, name) error(("%s has no '%s'"):format(title, name), 2) end })
end
