import type { Plugin } from 'vite';

const later = '\0later-descriptors';
const escapes: Record<string, string> = { '\n': '\\n', '\r': '\\r', '"': '\\"', '\\': '\\\\' };

const plainText = (base64: string): string =>
  Buffer.from(base64, 'base64')
    .toString('latin1')
    .replace(/[\n\r"\\]/g, (sign) => escapes[sign]!);

/**
 * What describes the messages costs less at the start: it arrives as it is, not in base64, as names compress like
 * words; and it is read when the first message of its kind comes, not when the page loads.
 */
export function plainDescriptors(): Plugin {
  return {
    name: 'plain-descriptors',
    apply: 'build',
    enforce: 'post',
    resolveId: (id) => (id === later ? id : undefined),
    load: (id) =>
      id === later
        ? `export const later = (read) => {
            let described;
            const find = () => (described ??= read());
            return new Proxy({}, {
              get: (_, name) => find()[name],
              has: (_, name) => name in find(),
            });
          };`
        : undefined,
    transform: {
      filter: { code: 'fileDesc("', id: /\/schema\/generated\// },
      handler: (code) =>
        `import { later } from ${JSON.stringify(later)};` +
        code
          .replace(/\b(?:file|message|enum|ext|service)Desc\([^()]*\)/g, 'later(() => $&)')
          .replace(
            /fileDesc\("([^"]*)"/,
            (_, text: string) => `fileDesc(btoa("${plainText(text)}")`,
          ),
    },
  };
}
