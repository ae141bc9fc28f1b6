const pages = {
  empty: () => import('./empty.tsx'),
  editor: () => import('./editor.tsx'),
  list: () => import('./list.tsx'),
  live: () => import('./live.tsx'),
  recorder: () => import('./recorder.ts'),
};

// The address names the page and its length, such as `?list=100`.
const [page] = location.search.slice(1).split('=');
void pages[page as keyof typeof pages]();
