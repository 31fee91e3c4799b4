{
    // The client finds this shader by its name. Each draw call adds the same brightness, even where the object is hidden behind others.
    "name": "ParticleProfiler/OverDraw",
    "blend": "One One", "depthTest": "always", "depthWrite": false, "cull": "off"
}

#vertex
void main() { gl_Position = toClip(localPosition); }

#fragment
void main() { result = vec4(0.0, 0.04, 0.0, 0.0); }
