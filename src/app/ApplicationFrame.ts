import { lazyPage } from '#ui/page/lazyPage.tsx';

/** The frame around the pages of a signed-in user. It draws the page itself, and knows the pages: they must not know it. */
export const ApplicationFrame = lazyPage('frame', () => import('#shell/frame/Layout.tsx'));
