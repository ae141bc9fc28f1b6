import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { browserNotice } from './tools/browserNotice.ts';
import { pageHeaders } from './tools/pageHeaders.ts';
import { plainDescriptors } from './tools/plainDescriptors.ts';
import { singleIcons } from './tools/singleIcons.ts';
import { skinSheets } from './tools/skinSheets.ts';
import { startChunk } from './tools/startChunk.ts';
import { textTables } from './tools/textTables.ts';

export default defineConfig({
  plugins: [
    react(),
    tailwindcss(),
    textTables(),
    skinSheets(),
    browserNotice(),
    singleIcons(),
    plainDescriptors(),
    startChunk(),
    pageHeaders(),
  ],
  build: {
    target: ['chrome111', 'safari16.4', 'firefox128'],
    manifest: true,
    license: { fileName: 'licenses.md' },
  },
});
