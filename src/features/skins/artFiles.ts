import type { SlotMap } from '#ui/palette/skinContext.ts';
import type { SkinId } from './ids.ts';
import type { Ui2StyleCategory } from './ui2/styleCategories.ts';

type FileOfEach<Contents> = Record<Exclude<SkinId, 'default'>, () => Promise<Contents>>;

// Each address is written out, as the build brings the texts of a file only where it finds its whole `import()`.

export const skinFiles: FileOfEach<{ slots: SlotMap }> = {
  doudou: () => import('./art/doudou/slots.tsx'),
  cyber: () => import('./art/cyber/slots.tsx'),
  atompunk: () => import('./art/atompunk/slots.tsx'),
  country: () => import('./art/country/slots.tsx'),
  pixfarm: () => import('./art/pixfarm/slots.tsx'),
  holland: () => import('./art/holland/slots.tsx'),
  pink: () => import('./art/pink/slots.tsx'),
  fruitfizz: () => import('./art/fruitfizz/slots.tsx'),
  ink: () => import('./art/ink/slots.tsx'),
  velisse: () => import('./art/velisse/slots.tsx'),
  dunhuang: () => import('./art/dunhuang/slots.tsx'),
};

export const styleFiles: FileOfEach<{
  [Category in Ui2StyleCategory as `${Category}Slots`]?: SlotMap;
}> = {
  doudou: () => import('./art/doudou/options.tsx'),
  cyber: () => import('./art/cyber/options.tsx'),
  atompunk: () => import('./art/atompunk/options.tsx'),
  country: () => import('./art/country/options.tsx'),
  pixfarm: () => import('./art/pixfarm/options.tsx'),
  holland: () => import('./art/holland/options.tsx'),
  pink: () => import('./art/pink/options.tsx'),
  fruitfizz: () => import('./art/fruitfizz/options.tsx'),
  ink: () => import('./art/ink/options.tsx'),
  velisse: () => import('./art/velisse/options.tsx'),
  dunhuang: () => import('./art/dunhuang/options.tsx'),
};
