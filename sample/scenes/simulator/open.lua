require 'Logic.UI.Panels'.Open 'Simulator'
