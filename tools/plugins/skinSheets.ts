import { createHash } from 'node:crypto';
import type { Plugin } from 'vite';
import { skins, skinSheetRules } from '../../src/ui/styles/palettes/palettes.ts';

/**
 * Returns the style sheet of a skin. The order of the layers comes first, because this sheet may load before that of
 * the application.
 */
const sheetOf = (id: string): string =>
  `@layer theme,base,components,utilities;@layer base{${Object.entries(skinSheetRules(id))
    .map(([selector, values]) => `${selector}{${declarations(values)}}`)
    .join('')}}`;

const declarations = (values: object): string =>
  Object.entries(values)
    .map(([name, value]) => `${name}:${value}`)
    .join(';');

/** Writes a style sheet for each skin, so that users load only the colours of the skin that they see. */
export function skinSheets(): Plugin {
  const sheets = Object.keys(skins).map((id) => {
    const source = sheetOf(id);
    const version = createHash('sha256').update(source).digest('hex').slice(0, 8);
    return { id, source, fileName: `assets/${id}-${version}.css` };
  });
  const addresses = Object.fromEntries(sheets.map(({ id, fileName }) => [id, `/${fileName}`]));
  const lightOnly = Object.keys(skins).filter((id) => !skins[id]!.dark);
  return {
    name: 'skin-sheets',
    config: () => ({
      // The boot page can only contain strings, so the values are JSON within a string.
      define: {
        'import.meta.env.VITE_SKIN_SHEETS': JSON.stringify(JSON.stringify(addresses)),
        'import.meta.env.VITE_LIGHT_SKINS': JSON.stringify(lightOnly.join(' ')),
      },
    }),
    configureServer({ middlewares }) {
      for (const { fileName, source } of sheets) {
        middlewares.use(`/${fileName}`, (_request, response) => {
          response.setHeader('Content-Type', 'text/css').end(source);
        });
      }
    },
    generateBundle() {
      for (const { fileName, source } of sheets) this.emitFile({ type: 'asset', fileName, source });
    },
  };
}
