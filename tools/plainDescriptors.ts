import type { Plugin } from 'vite';

const escapes: Record<string, string> = { '\n': '\\n', '\r': '\\r', '"': '\\"', '\\': '\\\\' };

/**
 * The descriptions of the messages arrive as they are, not in base64: their names, which are most of them, then
 * compress as words do.
 */
export function plainDescriptors(): Plugin {
  return {
    name: 'plain-descriptors',
    apply: 'build',
    enforce: 'post',
    transform: {
      filter: { code: 'fileDesc("', id: /\/schema\/generated\// },
      handler: (code) =>
        code.replace(/fileDesc\("([^"]*)"/, (_, description: string) => {
          const text = Buffer.from(description, 'base64').toString('latin1');
          return `fileDesc(btoa("${text.replace(/[\n\r"\\]/g, (sign) => escapes[sign]!)}")`;
        }),
    },
  };
}
