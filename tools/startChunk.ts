import type { Plugin } from 'vite';

const bootPage = `${process.cwd()}/index.html`;
/** Reads the name of a feature from the path of a file. */
const feature = /\/src\/features\/(\w+)\//;
const markdownPackages =
  /node_modules\/(react-markdown|remark|rehype|micromark|mdast|hast|unist|unified|vfile|property-information)|ui\/markdown\//;
/** What shows a finished moment, also to strangers, and what the other pages for them are made of. */
const readingParts = [
  'features/sharePage/readShare.ts',
  'features/sharePage/viewer/SharedContent.tsx',
  'features/sharePage/SharedRecording.tsx',
  'features/summary/brief/ExecutiveBriefCard.tsx',
  'ui/page/PageSection.tsx',
];
/** What knows nothing of the product. */
const ofKit = /\/src\/(base|texts|hosts|routing|ui)\/|node_modules\/(?!@bufbuild)/;
const ofSharePage = /\/src\/features\/sharePage\//;
const router = `${process.cwd()}/node_modules/react-router/dist/production`;

/**
 * Puts all that the application starts with into one file, and fetches it beside the small entry that decides whether
 * to run it. Left alone, the code would be scattered over a file for each set of pages that share a part, and a page
 * would wait for dozens of them.
 */
export function startChunk(): Plugin {
  /** The boot page with its entry and its styles. */
  const entered = new Set<string>();
  /** The reading parts with all that they need. */
  const read = new Set<string>();
  return {
    name: 'start-chunk',
    apply: 'build',
    config: () => ({
      resolve: {
        // By its own name the package brings its checks for developers along.
        alias: [
          { find: /^react-router$/, replacement: `${router}/index.mjs` },
          { find: /^react-router\/dom$/, replacement: `${router}/dom-export.mjs` },
        ],
      },
      build: {
        chunkSizeWarningLimit: 700,
        rolldownOptions: {
          // What strangers see first counts as a start of its own: what it shares with others comes with the application.
          input: [
            'index.html',
            'src/app/main.ts',
            'src/features/account/signin/LoginPage.tsx',
            'src/features/sharePage/SharePage.tsx',
          ],
          output: {
            codeSplitting: {
              includeDependenciesRecursively: false,
              // A module goes to the first group that takes it.
              groups: [
                { name: 'entry', test: (id) => entered.has(id) },
                { name: 'login', tags: ['$initial'], test: '/src/features/account/signin/' },
                // The application knows the address of the page without loading it.
                {
                  name: 'share',
                  tags: ['$initial'],
                  test: /\/src\/features\/sharePage\/(?!pages)/,
                },
                { name: 'main', tags: ['$initial'] },
                // The sign-in page moves an icon, and needs nothing else of what is common.
                { name: 'morph', test: /\/(ui\/morph|ui\/icons|lucide)\// },
                { name: 'messages', minShareCount: 5, test: /\/schema\/|@bufbuild/ },
                // Few pages write Markdown, and some read it.
                {
                  name: 'editor',
                  test: /@tiptap|prosemirror|linkifyjs|\/marked\/|ui\/markdownEditor/,
                },
                { name: 'markdown', test: markdownPackages },
                // What features have in common needs it, and it never needs them.
                { name: 'transport', test: /\/src\/transport\// },
                // Whoever only reads does not wait for what records, edits or moves, and a page without a moment not
                // even for messages. What the kit is made of comes along: of two files that need each other, one runs
                // before the other is there.
                { name: 'kit', test: (id) => read.has(id) && ofKit.test(id) },
                { name: 'reading', test: (id) => read.has(id) && !ofSharePage.test(id) },
                { name: 'tools', minShareCount: 5, test: ofKit },
                { name: 'records', minShareCount: 5, test: /\/src\/records\// },
                // The features stand in one order, so that none of these files needs one that needs it.
                { name: (id) => feature.exec(id)?.[1], debugName: 'features', minShareCount: 5 },
              ],
            },
          },
        },
      },
    }),
    buildEnd() {
      const take = (id: string, taken: Set<string>): void => {
        if (taken.has(id)) return;
        taken.add(id);
        this.getModuleInfo(id)?.importedIds.forEach((imported) => take(imported, taken));
      };
      take(bootPage, entered);
      for (const part of readingParts) take(`${process.cwd()}/src/${part}`, read);
    },
    generateBundle: {
      order: 'post',
      handler(_options, bundle) {
        // Nearly all that a start loads runs at once: compiled while it arrives, it leaves the interface thread free.
        for (const file of Object.values(bundle)) {
          if (file.type === 'chunk' && file.isEntry)
            file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
        }
      },
    },
    transformIndexHtml(_html, { bundle = {} }) {
      const start = Object.values(bundle).find(({ name }) => name === 'main')!;
      const attrs = { rel: 'modulepreload', crossorigin: true, href: `/${start.fileName}` };
      return [{ tag: 'link', attrs, injectTo: 'head' }];
    },
  };
}
