import '#unbuilt.ts';

export interface SidebarWidth {
  width: number;
  minWidth: number;
  maxWidth: number;
  onWidthChange: (width: number) => void;
}

export const sidebarWidthKey = 'vorlane.sidebar_width';

/** The width of the classic sidebar, kept under the key. */
export const useSidebarWidth = (_key?: string): SidebarWidth => ({
  width: 232,
  minWidth: 208,
  maxWidth: 400,
  onWidthChange: () => undefined,
});
