namespace Trelm.Battle;

/// <summary>A unit on the map that the server knows by owner and id. Nothing of it is built yet but its place in the registry.</summary>
public class BaseUnit(uint unitType)
{
    public uint unitType = unitType;

    /// <summary>Makes it ready for use, the first time and after each recycling.</summary>
    public virtual void OnInit() { }

    /// <summary>Gives back all that it held, so that another unit can take its place.</summary>
    public virtual void OnRecycled() { }
}
