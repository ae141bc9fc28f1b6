import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig } from 'vite';
import { browserNotice } from './tools/plugins/browserNotice.ts';
import { chunks } from './tools/plugins/chunks.ts';
import { pageHeaders } from './tools/plugins/pageHeaders.ts';

export default defineConfig({
  plugins: [react(), tailwindcss(), browserNotice(), chunks(), pageHeaders()],
  build: {
    target: ['chrome111', 'safari16.4', 'firefox128'],
    // Only editors, video players and a worker exceed the default, and they load when they are needed.
    chunkSizeWarningLimit: 700,
    manifest: true,
    license: { fileName: 'licenses.md' },
  },
});
