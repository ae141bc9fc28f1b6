/*
 * A lint rule that reports a file in `src/` if it imports from a folder that comes later in the
 * list of floors. It turns both the file and the imported address into a position in that list,
 * and compares the two.
 */
import { dirname, join, relative, sep } from 'node:path';

/** The folders of the client from the ground up: each imports only from itself and from those before it. */
const floors = 'base texts hosts transport routing ui records features shell demo app'.split(' ');
const source = join(import.meta.dirname, '..', 'src');

/**
 * Uses the first folder below `src/`: `src/ui/toast/useToast.ts` gives 5. A path outside the
 * floors gives -1.
 */
const floorOf = (path) => floors.indexOf(relative(source, path).split(sep)[0]);

const importsUpward = {
  create(context) {
    const from = floorOf(context.filename);
    if (from < 0) return {};
    const check = ({ source: imported }) => {
      const address = imported?.value;
      // Skips packages, exports without a source, and an `import()` whose argument is computed.
      if (typeof address !== 'string' || !/^[.#]/.test(address)) return;
      const path = address.startsWith('#')
        ? join(source, address.slice(1))
        : join(dirname(context.filename), address);
      const to = floorOf(path);
      // A target outside the floors is -1, so it passes here as well.
      if (to <= from) return;
      const message = `${floors[from]} stands below ${floors[to]}: let the upper floor register what this one must know.`;
      context.report({ node: imported, message });
    };
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    };
  },
};

export default { meta: { name: 'house' }, rules: { 'imports-upward': importsUpward } };
