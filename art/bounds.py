"""How large a model is."""
import json
import struct


def bounds(path):
    """The model's lowest and highest corner, read from the JSON header of the glTF file."""
    data = open(path, "rb").read()
    file = json.loads(data[20 : 20 + struct.unpack("<I", data[12:16])[0]])
    low, high = [9e9] * 3, [-9e9] * 3

    def visit(index, at):
        node = file["nodes"][index]
        at = [a + b for a, b in zip(at, node.get("translation", (0, 0, 0)))]
        if "mesh" in node:
            for piece in file["meshes"][node["mesh"]]["primitives"]:
                box = file["accessors"][piece["attributes"]["POSITION"]]
                for i in range(3):
                    low[i] = min(low[i], at[i] + box["min"][i])
                    high[i] = max(high[i], at[i] + box["max"][i])
        for child in node.get("children", ()):
            visit(child, at)

    for root in file["scenes"][0]["nodes"]:
        visit(root, (0, 0, 0))
    return low, high
