import { appRoutes, settingsSections } from '#routing/paths.ts';
import { parseThreadRoute } from '#features/assistant/chat/threadRoute.ts';

const settingsPaths: string[] = [appRoutes.settings, ...settingsSections.map(({ path }) => path)];

/** Paths with the same key show the same page, which keeps its state between them. */
export function routeRenderKey(path: string): string {
  if (settingsPaths.includes(path)) return appRoutes.settings;
  const thread = parseThreadRoute(path);
  if (thread) return `thread:${thread.projectId ?? ''}`;
  const [area, ...below] = path.split('/').filter(Boolean);
  return area === 'meetings' && below.length <= 1 ? appRoutes.conferences : path;
}
