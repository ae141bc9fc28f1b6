export interface ComponentVersions {
  title: string;
  stable: number;
  /** A newer version that only the demonstration pages show. */
  preview?: number;
  changes: { version: number; date: string; note: string }[];
}

export type VersionedComponent = 'range' | 'summary-table' | 'liquid-tab-bar';

/** The components whose next version can be tried before every page shows it. */
export const componentVersions: Record<VersionedComponent, ComponentVersions> = {
  range: { title: '滑杆', stable: 1, changes: [] },
  'summary-table': { title: '总结表格', stable: 1, changes: [] },
  'liquid-tab-bar': { title: '液态标签栏', stable: 1, changes: [] },
};
