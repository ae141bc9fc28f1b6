import type { Plugin } from 'vite';
import { moduleId } from './moduleId.ts';

/** The folders of pages and of the frame around them. All other folders contain what pages are made of. */
const pageFolders = /\/src\/(features|shell|app)\//;
/** The pages, and parts of pages, whose modules are grouped. An area contains these files and all that they import. */
const areas = {
  /** The application up to its sign-in page. */
  start: ['app/main.ts', 'features/account/signin/LoginPage.tsx'],
  /** Pages that can be opened without an account. */
  visitor: [
    'features/sharePage/recent/RecentSharesPage.tsx',
    'features/site/DownloadPage.tsx',
    'features/site/InfoPage.tsx',
  ],
  /** The frame around signed-in pages, and the calls that it makes as soon as it opens. */
  frame: [
    'app/SignedInCompanions.tsx',
    'shell/frame/Layout.tsx',
    'features/account/calls.ts',
    'features/account/capabilities/calls.ts',
    'features/assistant/chat/threads/sessionCalls.ts',
    'features/projects/calls.ts',
    'features/continuity/calls.ts',
    'features/recorderState/activeRecordings/calls.ts',
    'models/conferences/organizerCalls.ts',
    'models/moments/calls.ts',
  ],
  home: ['features/home/RecordPage.tsx'],
  moment: ['features/moments/detail/MomentRoute.tsx'],
  /** The parts that show a finished moment, on the page of a shared link as well as in the application. */
  reading: [
    'features/sharePage/readShare.ts',
    'features/sharePage/viewer/SharedContent.tsx',
    'features/sharePage/SharedRecording.tsx',
    'features/summary/brief/ExecutiveBriefCard.tsx',
    'ui/page/PageSection.tsx',
  ],
  /** The calls with which the page of a moment loads its contents. */
  readingCalls: [
    'models/moments/readingCalls.ts',
    'models/summary/capabilities/calls.ts',
    'models/transcripts/calls.ts',
  ],
  /** The page of a conference session, with its live video. */
  session: [
    'features/conference/session/ConferenceSessionPage.tsx',
    'features/broadcast/viewer/ConferenceLiveViewer.tsx',
    'models/conferences/publicCalls.ts',
  ],
};
type Area = keyof typeof areas;
/** Chunks whose code runs almost entirely as soon as they load. */
const runAtOnce = new Set([
  'react',
  'visitorMessages',
  'visitorFrame',
  'frameBase',
  'frame',
  'frameReading',
  'home',
]);
/** The first script lists the names of some 400 files. Their hashes can't be compressed, so keep them short. */
const hashLength = 7;
/** The chunks that every page loads first. */
const ofStart = new RegExp(`/(index|react|rolldown-runtime)-[\\w-]{${hashLength}}\\.js$`);
/** The placeholder that is shown while a shared recording loads. */
const standIn = /\/summarySkeleton\./i;
const ofMorph = /\/(ui\/morph|ui\/icons|lucide)\//;
/** Icons of the skins and of the first recording. There are too few of them for a file of their own. */
const commonIcons =
  /\/lucide-react\/.*\/(audio-lines|notebook-tabs|messages-square|circle-user-round|monitor-up|settings)\./;
const ofMessages = /\/schema\/|@bufbuild/;
const ofSummaries = /\/schema\/generated\/agent\//;
const ofSharePage = /\/src\/features\/sharePage\//;
const router = moduleId('node_modules/react-router/dist/production');

/**
 * Decides which modules share a file of the build. By default the bundler makes a small file for each set of pages that
 * share a module, and a page would have to load dozens of them.
 */
export function chunks(): Plugin {
  // `buildEnd` fills these two, before the bundler divides the modules into groups.
  /** The boot page, with its script and styles. */
  const bootModules = new Set<string>();
  const modules = new Map<Area, Set<string>>();
  /** Whether one of the areas contains the module. */
  const isIn = (id: string, ...names: Area[]) => names.some((name) => modules.get(name)!.has(id));
  return {
    name: 'chunks',
    apply: 'build',
    config: () => ({
      resolve: {
        // The package's default entry contains checks that only developers need.
        alias: [
          { find: /^react-router$/, replacement: `${router}/index.mjs` },
          { find: /^react-router\/dom$/, replacement: `${router}/dom-export.mjs` },
        ],
      },
      build: {
        chunkSizeWarningLimit: 700,
        modulePreload: {
          // Browsers without `modulepreload` load each file when it is imported.
          polyfill: false,
          // Every page has already loaded these chunks, so don't list them again as dependencies of each page.
          resolveDependencies: (_file, needed, { hostId, hostType }) =>
            hostType === 'html' || ofStart.test(hostId)
              ? needed
              : needed.filter((file) => !ofStart.test(file)),
        },
        rolldownOptions: {
          // The bundler would warn of modules that are imported both statically and dynamically.
          checks: { ineffectiveDynamicImport: false },
          // Listing the pages that visitors see first as entries puts the code that they share with the application
          // into its first chunks.
          input: [
            'index.html',
            'src/app/main.ts',
            'src/features/account/signin/LoginPage.tsx',
            'src/features/sharePage/SharePage.tsx',
          ],
          output: {
            assetFileNames: `assets/[name]-[hash:${hashLength}][extname]`,
            chunkFileNames: `assets/[name]-[hash:${hashLength}].js`,
            entryFileNames: `assets/[name]-[hash:${hashLength}].js`,
            codeSplitting: {
              includeDependenciesRecursively: false,
              // A module belongs to the first group that matches.
              groups: [
                { name: 'entry', test: (id) => bootModules.has(id) },
                // Visitors without an account store nothing, so they don't load the database code.
                {
                  name: 'database',
                  test: /node_modules\/idb\/|\/src\/base\/(database|newestTurn)\.ts/,
                },
                // React rarely changes between versions, so browsers keep it in their cache.
                { name: 'react', test: /node_modules\/(react|react-dom|scheduler)\// },
                // The tag `$initial` selects modules that load without an `import()`.
                { name: 'login', tags: ['$initial'], test: '/src/features/account/signin/' },
                // The application imports only the path of this page, from `pages.ts`, not its code.
                {
                  name: 'share',
                  tags: ['$initial'],
                  test: /\/src\/features\/sharePage\/(?!pages)/,
                },
                { name: 'main', tags: ['$initial'], test: (id) => isIn(id, 'start') },
                // The sign-in page and its skins need this animation code, but no other shared code.
                { name: 'morph', test: (id) => ofMorph.test(id) || commonIcons.test(id) },
                // Chunks that pages for visitors share with the application. Some of these pages need no messages.
                {
                  name: 'visitorMessages',
                  test: (id) => isIn(id, 'visitor') && ofMessages.test(id),
                },
                {
                  name: 'visitorFrame',
                  test: (id) =>
                    standIn.test(id) || (isIn(id, 'visitor') && isIn(id, 'frame', 'home')),
                },
                // Code that the page of a conference session shares with other pages for visitors.
                {
                  name: 'visitorSession',
                  test: (id) => isIn(id, 'session') && isIn(id, 'visitor'),
                },
                { name: 'site', minShareCount: 2, test: (id) => isIn(id, 'visitor') },
                // Code that several large pages share. Splitting it by page keeps each of them from loading the others'
                // code.
                {
                  name: 'frameReading',
                  test: (id) => isIn(id, 'reading') && isIn(id, 'frame', 'home'),
                },
                {
                  name: 'frameSession',
                  test: (id) => isIn(id, 'session') && isIn(id, 'frame', 'home'),
                },
                {
                  name: 'readingSession',
                  test: (id) => isIn(id, 'session') && isIn(id, 'reading'),
                },
                // Pages without the frame use its building blocks, too.
                {
                  name: 'frameBase',
                  test: (id) => isIn(id, 'frame', 'home') && !pageFolders.test(id),
                },
                { name: 'frame', test: (id) => isIn(id, 'frame') },
                { name: 'home', test: (id) => isIn(id, 'home') },
                { name: 'session', minShareCount: 2, test: (id) => isIn(id, 'session') },
                // Messages of summaries have a chunk of their own, because other messages of the first page import some
                // of them.
                { name: 'documents', test: (id) => isIn(id, 'reading') && ofSummaries.test(id) },
                {
                  name: 'answers',
                  test: (id) =>
                    !isIn(id, 'reading') && (isIn(id, 'readingCalls') || ofSummaries.test(id)),
                },
                // Pages without a summary use Markdown, too.
                {
                  name: 'markdown',
                  test: /\/src\/ui\/markdown\/|node_modules\/(react-markdown|remark|rehype|micromark|mdast|hast|unist|unified|vfile|property-information)/,
                },
                { name: 'tools', test: (id) => isIn(id, 'reading') && !pageFolders.test(id) },
                { name: 'reading', test: (id) => isIn(id, 'reading') && !ofSharePage.test(id) },
                // Only a few pages contain a Markdown editor.
                {
                  name: 'editor',
                  test: /@tiptap|prosemirror|linkifyjs|\/(marked|fast-equals|rope-sequence|w3c-keyname)\//,
                },
                { name: 'motion', test: /node_modules\/(framer-motion|motion-\w+)\// },
                // Only a few pages edit pictures or show the guests of a conference.
                {
                  name: 'pictures',
                  test: /\/ui\/image\/(avatarImage|ImageCropper)\.|\/(image-size|react-easy-crop|normalize-wheel)\//,
                },
                // The guests of a conference are written in YAML, which few other pages read.
                { name: 'yaml', test: /node_modules\/yaml\/|\/features\/conference\/guests\// },
                // Code that knows nothing of the product, except for Markdown, which has a chunk of its own.
                {
                  name: 'kit',
                  minShareCount: 5,
                  test: /\/src\/(base|i18n|hosts|routing)\/|\/src\/ui\/(?!markdown)|node_modules\/(?!@bufbuild)/,
                },
                // One more file costs a page more time than a few lines that it doesn't need.
                { name: 'common', minShareCount: 5, test: (id) => isIn(id, 'moment') },
                { name: 'messages', minShareCount: 5, test: ofMessages },
                { name: 'models', minShareCount: 5, test: /\/src\/(models|transport)\// },
                // One chunk for each feature. Features import only from earlier ones, so these chunks never import each
                // other in a circle.
                {
                  name: (id) => /\/src\/features\/(\w+)\//.exec(id)?.[1],
                  debugName: 'features',
                  minShareCount: 5,
                },
                // Small parts that the page of a moment shares with a few other pages.
                { name: 'moment', minShareCount: 2, test: (id) => isIn(id, 'moment') },
              ],
            },
          },
        },
      },
    }),
    buildEnd() {
      const addWithImports = (id: string, found: Set<string>): void => {
        if (found.has(id)) return;
        found.add(id);
        this.getModuleInfo(id)?.importedIds.forEach((imported) => addWithImports(imported, found));
      };
      addWithImports(moduleId('index.html'), bootModules);
      for (const [name, files] of Object.entries(areas) as [Area, string[]][]) {
        const found = new Set<string>();
        for (const file of files) {
          const id = moduleId(`src/${file}`);
          if (!this.getModuleInfo(id)) this.error(`${file} has moved`);
          addWithImports(id, found);
        }
        modules.set(name, found);
      }
    },
    generateBundle: {
      order: 'post',
      handler(_options, bundle) {
        // This comment makes the browser compile the whole file while it loads, which keeps the main thread free
        // afterwards.
        for (const file of Object.values(bundle)) {
          if (file.type === 'chunk' && (file.isEntry || runAtOnce.has(file.name)))
            file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
        }
      },
    },
    transformIndexHtml(_html, { bundle = {} }) {
      return Object.values(bundle)
        .filter(({ name }) => name === 'main' || name === 'react')
        .map(({ fileName }) => {
          const attrs = { rel: 'modulepreload', crossorigin: true, href: `/${fileName}` };
          return { tag: 'link', attrs, injectTo: 'head' };
        });
    },
  };
}
