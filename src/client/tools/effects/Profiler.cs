using Trelm.Battle;

namespace Trelm.Tools;

/// <summary>
/// Lists the meshes, materials and textures of a visual effect, and counts its particles. <see cref="ParticleProfiler"/> uses this to show
/// what the effect costs.
/// </summary>
public static class Profiler
{
    /// <summary>Finds and counts the parts of a visual effect, including inactive ones.</summary>
    public static class Utility
    {
        /// <summary>Finds the meshes of the effect's mesh renderers. Particles have no meshes.</summary>
        public static List<Mesh> GetAllMeshes(GameObject particle)
        {
            ArgumentNullException.ThrowIfNull(particle);
            var meshes = particle.GetAllBelow<MeshRenderer>(includeInactive: true).Select(static renderer => renderer.Mesh);
            var skinnedMeshes = particle.GetAllBelow<SkinnedMeshRenderer>(includeInactive: true).Select(static renderer => renderer.Mesh);
            return [.. Set(meshes.Concat(skinnedMeshes))];
        }

        public static List<Material> GetAllMaterials(GameObject particle)
        {
            ArgumentNullException.ThrowIfNull(particle);
            var particleMaterials = particle.GetAllBelow<ParticleSystem>(includeInactive: true).SelectMany(GetMaterials);
            var componentMaterials = particle.GetAllBelow<FX_Component>(includeInactive: true).SelectMany(GetMaterials);
            return [.. particleMaterials.Concat(componentMaterials).Distinct()];
        }

        public static List<Texture> GetAllTextures(GameObject particle)
        {
            ArgumentNullException.ThrowIfNull(particle);
            return [.. GetAllTextureSheet(particle)];
        }

        /// <summary>Finds the textures that are drawn on the particles.</summary>
        public static HashSet<Texture> GetAllTextureSheet(GameObject particle)
        {
            var materials = particle.GetAllBelow<ParticleSystem>(includeInactive: true).SelectMany(GetMaterials);
            return Set(materials.Select(static material => material.MainTexture));
        }

        public static HashSet<Material> GetMaterials(ParticleSystem particle)
        {
            var renderers = particle.Object.GetAllBelow<ParticleRenderer>(includeInactive: true);
            return Set(renderers.SelectMany(static renderer => renderer.SharedMaterials.Append(renderer.TrailMaterial)));
        }

        public static HashSet<Material> GetMaterials(FX_Component component)
        {
            List<Renderer> renderers = [];
            component.Object.GetAll(renderers);
            return Set(renderers.SelectMany(static renderer => renderer.SharedMaterials));
        }

        public static int GetTotalParticleCount(List<ParticleSystem> particles)
        {
            var count = 0;
            foreach (var particle in particles) count += particle.Count;
            return count;
        }

        /// <summary>
        /// Returns true while any of the particle systems can still have particles. A looping one always can; others can until their
        /// duration and the longest lifetime of a particle have passed.
        /// </summary>
        public static bool IsAlive(List<ParticleSystem> particles, float elapsedTime)
        {
            foreach (var particle in particles)
                if (particle.Loop || elapsedTime < particle.Duration + particle.Lifetime.Max) return true;
            return false;
        }

        /// <summary>Always returns 0, because the engine does not measure the memory of textures.</summary>
        public static long GetRuntimeMemorySizeLong(params IReadOnlyCollection<Texture> textures) => 0L;

        /// <inheritdoc cref="GetRuntimeMemorySizeLong"/>
        public static long GetRuntimeMemorySizeLongOnAndroid(params IReadOnlyCollection<Texture> textures) => 0L;

        /// <inheritdoc cref="GetRuntimeMemorySizeLong"/>
        public static long GetRuntimeMemorySizeLongOnIPhone(params IReadOnlyCollection<Texture> textures) => 0L;

        /// <summary>Always returns null, because the engine has no names for texture formats.</summary>
        public static string? GetTextureFormatString(Texture texture) => null;

        /// <summary>Collects the items without duplicates. Null and destroyed items are left out.</summary>
        static HashSet<T> Set<T>(IEnumerable<T?> items) where T : EngineObject =>
            [.. items.OfType<T>().Where(static item => item.IsAlive())];
    }
}
