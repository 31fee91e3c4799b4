namespace Trelm.Shell;

/// <summary>Moves and rotates scene objects for scripts. Missing and destroyed objects are ignored.</summary>
[Exposed]
public static class LuaAssistantGameObjUtil
{
    public static void SetGameObjWorldPos(GameObject? inObj, Vector3 inPos)
    {
        if (inObj.IsAlive()) inObj.Transform.Position = inPos;
    }

    public static void SetGameObjFwd(GameObject? inObj, Vector3 inFwd)
    {
        if (inObj.IsAlive()) inObj.Transform.Rotation = Rotation.Look(inFwd, Vector3.UnitY);
    }
}
