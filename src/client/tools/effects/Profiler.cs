using Trelm.Battle;

namespace Trelm.Tools;

/// <summary>Holds the helpers that tell what an effect consists of.</summary>
public static class Profiler
{
    /// <summary>Collects and counts the parts of an effect, also those that are switched off.</summary>
    public static class Utility
    {
        /// <summary>Particles have no meshes; these belong to the other renderers.</summary>
        public static List<Mesh> GetAllMeshes(GameObject particle)
        {
            ArgumentNullException.ThrowIfNull(particle);
            return
            [
                .. Set(particle.GetAllBelow<MeshRenderer>(includeInactive: true).Select(static renderer => renderer.Mesh)
                    .Concat(particle.GetAllBelow<SkinnedMeshRenderer>(includeInactive: true).Select(static renderer => renderer.Mesh))),
            ];
        }

        public static List<Material> GetAllMaterials(GameObject particle)
        {
            ArgumentNullException.ThrowIfNull(particle);
            return
            [
                .. particle.GetAllBelow<ParticleSystem>(includeInactive: true).SelectMany(GetMaterials)
                    .Concat(particle.GetAllBelow<FX_Component>(includeInactive: true).SelectMany(GetMaterials)).Distinct(),
            ];
        }

        public static List<Texture> GetAllTextures(GameObject particle)
        {
            ArgumentNullException.ThrowIfNull(particle);
            return [.. GetAllTextureSheet(particle)];
        }

        /// <summary>The pictures on the particles.</summary>
        public static HashSet<Texture> GetAllTextureSheet(GameObject particle) =>
            Set(particle.GetAllBelow<ParticleSystem>(includeInactive: true).SelectMany(GetMaterials).Select(static material => material.MainTexture));

        public static HashSet<Material> GetMaterials(ParticleSystem particle) =>
            Set(particle.Object.GetAllBelow<ParticleRenderer>(includeInactive: true).SelectMany(static renderer => renderer.SharedMaterials.Append(renderer.TrailMaterial)));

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

        /// <summary>Whether one of them loops, or may still have particles of this start.</summary>
        public static bool IsAlive(List<ParticleSystem> particles, float elapsedTime)
        {
            foreach (var particle in particles)
                if (particle.Loop || elapsedTime < particle.Duration + particle.Lifetime.Max) return true;
            return false;
        }

        /// <summary>Nobody measures the memory of textures: always 0.</summary>
        public static long GetRuntimeMemorySizeLong(params IReadOnlyCollection<Texture> textures) => 0L;

        /// <inheritdoc cref="GetRuntimeMemorySizeLong"/>
        public static long GetRuntimeMemorySizeLongOnAndroid(params IReadOnlyCollection<Texture> textures) => 0L;

        /// <inheritdoc cref="GetRuntimeMemorySizeLong"/>
        public static long GetRuntimeMemorySizeLongOnIPhone(params IReadOnlyCollection<Texture> textures) => 0L;

        /// <summary>Formats have no names here: always null.</summary>
        public static string? GetTextureFormatString(Texture texture) => null;

        /// <summary>Each once, without those that are missing.</summary>
        static HashSet<T> Set<T>(IEnumerable<T?> items) where T : EngineObject => [.. items.OfType<T>().Where(static item => item.IsAlive())];
    }
}
