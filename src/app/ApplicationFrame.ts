import { lazyPage } from '#ui/page/lazyPage.tsx';

/** The frame around the pages of a signed-in user. The frame knows the pages, so pages must not import it. */
export const ApplicationFrame = lazyPage('frame', () => import('#shell/frame/Layout.tsx'));
