import { lazyPage } from '#ui/page/lazyPage.tsx';

export const MeetingsPage = lazyPage('timeline', () => import('./timeline/MeetingsPage.tsx'));
