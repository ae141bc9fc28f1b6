/*
 * Tells Knip where the import graph starts and which files to check against it, with some
 * binaries, one dependency and three kinds of findings left out of its report.
 */
import type { KnipConfig } from 'knip';

export default {
  entry: [
    'src/app/entry.ts',
    'service/main.ts',
    'tools/{commands,generators}/*.mjs',
    'tools/plugins/testServiceHost.ts',
    'journeys/**/*.journey.ts',
    'bench/main.ts',
    'bench/pages/main.ts',
  ],
  project: ['{src,service,schema,journeys,bench,tools}/**/*.{ts,tsx,mjs,css}'],
  ignoreExportsUsedInFile: true,
  ignoreBinaries: ['apt-get', 'firefox-esr', 'pacat', 'pactl', 'pulseaudio'],
  ignoreDependencies: ['@bufbuild/buf'],
  rules: { types: 'off', enumMembers: 'off', duplicates: 'off' },
} satisfies KnipConfig;
