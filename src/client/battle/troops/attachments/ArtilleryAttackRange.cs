using Trelm.Content;
using Trelm.Map;

namespace Trelm.Battle;

/// <summary>The ring around a selected troop that shows the range of its guns.</summary>
public sealed class ArtilleryAttackRange
{
    static readonly Color calmColor = new(0.42f, 0.41f, 0.35f, 0.27f), hostileColor = new(0.97f, 0.27f, 0.17f, 0.27f);

    /// <summary>Colour of a new ring until the troop becomes hostile for the first time. It is a little more transparent.</summary>
    static readonly Color initialColor = calmColor with { A = 0.25f };

    /// <summary>The shader parameters. All rings share this object, because each renderer copies the values.</summary>
    static readonly PropertyBlock values = new();

    CombatTroopIns? _troop;
    GameObject? ring;
    MeshRenderer? renderer;
    bool _active;

    /// <summary>True while the ring has the hostile colour.</summary>
    bool _isAttack;

    /// <summary>Creates the ring, which stays hidden until the troop is selected.</summary>
    /// <param name="radius">The range of the guns.</param>
    public void Init(CombatTroopIns troop, float radius)
    {
        _troop = troop;
        _active = false;
        _isAttack = false;
        var position = troop.GetPosition() + BattleConst.Vec3ArtilleryARPos;
        // The ring in the effect has the radius 1, so its scale is the wanted radius.
        var scale = new Vector3(radius);
        ring = ResourcesUtil.SpawnFromResId(
            BattleConst.StrFxArtilleryAttackRange, MapMgr.Instance.MapObjRoot, position, Quaternion.Identity, scale);
        // The renderer is on the first child of the effect.
        renderer = ring?.Transform.Children is [var first, ..] ? first.Object.Get<MeshRenderer>() : null;
        Tint(initialColor);
        ring?.SetActive(false);
    }

    public void Destroy()
    {
        ResourcesUtil.DespawnGameObj(ring, moveOutOfCamera: true, reparent: true);
        _troop = null;
        ring = null;
        renderer = null;
    }

    /// <summary>
    /// Shows the ring while the troop is selected and the camera is near enough. The colour tells whether the troop is hostile.
    /// </summary>
    public void Update()
    {
        if (_troop?.BindedArmy is not { } army) return;
        var isShown = army.isArmySelected && CamLayerUtil.CurLayer < CamLayerUtil.Layer3;
        if (isShown != _active)
        {
            _active = isShown;
            if (ring.IsAlive()) ring.SetActive(isShown);
        }
        // Troops that belong to no player are hostile only while they fight.
        var isHostile = army.ownerId == 0 ? army.IsBattle : !MapUnitUtil.IsSelfOwned(army.ownerId);
        if (!_active || isHostile == _isAttack) return;
        _isAttack = isHostile;
        Tint(isHostile ? hostileColor : calmColor);
    }

    /// <summary>Moves the ring to the troop.</summary>
    public void UpdatePos()
    {
        if (ring.IsAlive() && _troop is { } troop) ring.Transform.Position = troop.GetPosition() + BattleConst.Vec3ArtilleryARPos;
    }

    void Tint(Color color)
    {
        values.SetColor(MapShader.TintColor, color);
        renderer?.SetBlock(values);
    }
}
