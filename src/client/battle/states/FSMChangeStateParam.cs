namespace Trelm.Battle;

/// <summary>What an order hands to the state that carries it out; each state says which fields it reads.</summary>
/// <remarks>The lists are the caller's own.</remarks>
public struct FSMChangeStateParam
{
    public float floatVal1, floatVal2;
    public Vector3 vec3Val1, vec3Val2;
    public List<uint>? intlistVal1;
    public bool boolVal1;
    public EKillType killTypeVal1;
    public List<Vector3>? listVec3_1, listVec3_2;
}
