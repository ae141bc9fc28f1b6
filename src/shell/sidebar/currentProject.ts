import { matchPath } from 'react-router';

/** The project that the page belongs to. */
export const currentProjectOf = (path: string): string | undefined =>
  matchPath('/projects/:projectId/*', path)?.params.projectId;
