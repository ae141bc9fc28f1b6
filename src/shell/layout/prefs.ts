import { clamp } from '#base/clamp.ts';
import { storedRecord } from '#base/stored.ts';

export const shellSidebarWidth = { default: 260, min: 220, max: 360, collapsed: 52 };
export const reviewPaneWidth = { default: 440, min: 320, max: 720 };

export const shellNavIds = [
  'record',
  'timeline',
  'schedules',
  'profile',
  'growth',
  'knowledge',
] as const;
export type ShellNavId = (typeof shellNavIds)[number];
export type HideableNavId = Exclude<ShellNavId, 'record'>;

export const isHideableNav = (id: unknown): id is HideableNavId =>
  id !== 'record' && shellNavIds.includes(id as ShellNavId);
export const defaultHiddenNav: HideableNavId[] = ['growth', 'knowledge'];

const shellSections = ['projects', 'assistant'] as const;
export type ShellSection = (typeof shellSections)[number];

/** The layout that the user has chosen. It is stored on the device. */
export interface ShellLayoutPrefs {
  sidebarWidth: number;
  sidebarCollapsed: boolean;
  reviewWidth: number;
  reviewOpen: boolean;
  /** Ids of the projects that are expanded in the sidebar, in the order in which they were expanded. */
  expandedProjects: string[];
  /** Ids of the projects that show their files instead of their threads. */
  projectFileViews: string[];
  collapsedSections: ShellSection[];
  hiddenNav: HideableNavId[];
}

export const defaultShellLayoutPrefs: ShellLayoutPrefs = {
  sidebarWidth: shellSidebarWidth.default,
  sidebarCollapsed: false,
  reviewWidth: reviewPaneWidth.default,
  reviewOpen: false,
  expandedProjects: [],
  projectFileViews: [],
  collapsedSections: [],
  hiddenNav: defaultHiddenNav,
};

/** Maximum number of projects in each stored list. */
export const maxRememberedProjects = 50;

export const clampWidth = (value: number, { min, max }: { min: number; max: number }): number =>
  Math.round(clamp(value, min, max));

const widthFrom = (value: unknown, bounds: typeof reviewPaneWidth): number =>
  Number.isFinite(value) ? clampWidth(value as number, bounds) : bounds.default;

const projectsFrom = (value: unknown): string[] =>
  listFrom(value, (id): id is string => typeof id === 'string').slice(0, maxRememberedProjects);

const listFrom = <Item>(value: unknown, accepts: (item: unknown) => item is Item): Item[] =>
  Array.isArray(value) ? value.filter(accepts) : [];

/** Reads a stored record. Invalid values are replaced by the defaults. */
export function parseShellLayoutPrefs(stored: unknown): ShellLayoutPrefs {
  const prefs = (stored ?? {}) as Partial<Record<keyof ShellLayoutPrefs, unknown>>;
  return {
    sidebarWidth: widthFrom(prefs.sidebarWidth, shellSidebarWidth),
    sidebarCollapsed: prefs.sidebarCollapsed === true,
    reviewWidth: widthFrom(prefs.reviewWidth, reviewPaneWidth),
    reviewOpen: prefs.reviewOpen === true,
    expandedProjects: projectsFrom(prefs.expandedProjects),
    projectFileViews: projectsFrom(prefs.projectFileViews),
    collapsedSections: listFrom(prefs.collapsedSections, (id): id is ShellSection =>
      shellSections.includes(id as ShellSection),
    ),
    hiddenNav: Array.isArray(prefs.hiddenNav)
      ? prefs.hiddenNav.filter(isHideableNav)
      : defaultHiddenNav,
  };
}

export const { read: loadShellLayoutPrefs, write: saveShellLayoutPrefs } = storedRecord(
  'vorlane.shell.v1',
  parseShellLayoutPrefs,
);
