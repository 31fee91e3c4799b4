using System.Globalization;

namespace Trelm.Battle;

/// <summary>Values that the whole battle and its signs share.</summary>
public static class BattleConst
{
    /// <summary>Kinds of hints that the scripts show.</summary>
    public enum BattleTipType { BreakDown = 1, Deployed }

    /// <summary>How a weapon's numbers look.</summary>
    public enum DamageNumType { eNormal = 1, eFast, eSkillDamage, eSkillRecover }

    /// <summary>How well a unit is, by the colour of its bar.</summary>
    public enum E_HeadBarColor { none, well, injury, agony }

    /// <summary>The ring that shows how far guns reach, and its place above the ground.</summary>
    public const string StrFxArtilleryAttackRange = "Artillery_Attack_Range";
    public static readonly Vector3 Vec3ArtilleryARPos = new(0f, 0.1f, 0f);

    public static readonly Color ColHeadBarWell = new(0.922f, 0.922f, 0.922f), ColHeadBarInjury = new(1f, 0.749f, 0.318f), ColHeadBarAgony = new(0.925f, 0.275f, 0.22f);

    /// <summary>A unit is well above the first part of its hit points, injured above the second, else in agony.</summary>
    public const float FHeadBarWell = 0.6f, FHeadBarInjury = 0.2f;

    /// <summary>The turn of signs over the map.</summary>
    public static readonly Quaternion Default3DRot = Rotation.Euler(50f, -90f, 0f);

    /// <summary>Where the guns of a troop stand, from its place.</summary>
    public static readonly Vector3[] Vec3ArtilleryEmbattle =
    [
        new(0.09f, 0f, 0.34f), new(0.09f, 0f, -0.71f), new(-0.78f, 0f, -0.74f), new(-0.78f, 0f, 0.42f),
        new(1.18f, 0f, 0.33f), new(1.18f, 0f, -0.62f), new(0.19f, 0f, 1.16f), new(0.19f, 0f, -1.43f),
    ];

    /// <summary>Seconds that a bar stays after a hit.</summary>
    public const float fUnitHpDisappearTime = 20f, fBuildingHpDisappearTime = 10f;

    /// <summary>Seconds between two summed numbers.</summary>
    public const float fTroopHBDamageInterval = 1f, fBuildingHBDamageInterval = 1f;

    /// <summary>Where numbers rise: over the main base, and over a garrisoned troop by the number of its army.</summary>
    public static readonly Vector3 vec3MainBaseCenterOffset = new(2.68f, 0f, 1.5f);
    public static readonly Vector3[] Vec3GarrisonDamageNumOffset =
        [new(4.85f, 0f, -0.75f), new(6.09f, 0f, -0.12f), new(6.93f, 0f, 1.07f), new(6.16f, 0f, 2.62f), new(5.58f, 0f, 3.75f)];

    /// <summary>The ring on which shots at a bunker land.</summary>
    public const float fInfantryBunkerRadius = 0.9f, fInfantryBunkerHeightMin = 0.5f, fInfantryBunkerHeightMax = 0.9f;

    /// <summary>This near to the bunker, a soldier has gone inside.</summary>
    public const float fInfantryBunkerInDisappearDist = 1f;

    /// <summary>Soldiers have badges for the levels from 1 to this.</summary>
    public const int UnitLvCount = 6;

    /// <summary>Their pictures, from level 1 on.</summary>
    public static string[] spriteNameUnitLv { get; } =
        [.. Enumerable.Range(1, UnitLvCount).Select(static level => string.Create(CultureInfo.InvariantCulture, $"UI_Common3_Armylv{level:D2}"))];

    /// <summary>Levels outside count as the first.</summary>
    public static string GetSpriteNameUnitLv(int level) => spriteNameUnitLv[level is >= 1 and <= UnitLvCount ? level - 1 : 0];

    /// <summary>Tint of enemies, by the ground that they stand on.</summary>
    public static readonly Color ColEnemyGrassland = new(0.34901962f, 0.37254903f, 0.4627451f), ColEnemySnow = new(0.514f, 0.553f, 0.573f),
        ColEnemyDesert = new(0.624f, 0.475f, 0.345f);
}
