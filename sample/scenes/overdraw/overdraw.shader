{
    // found by its name; each draw adds the same, also where something stands before it
    "name": "ParticleProfiler/OverDraw",
    "blend": "One One", "depthTest": "always", "depthWrite": false, "cull": "off"
}

#vertex
void main() { gl_Position = toClip(localPosition); }

#fragment
void main() { result = vec4(0.0, 0.04, 0.0, 0.0); }
