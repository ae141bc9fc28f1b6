import '#unbuilt.ts';

export interface WorkspaceSidebarProps {
  /** On a phone it is a top bar that opens the sidebar as a sheet. */
  mobile: boolean;
}

/** The left column of the workspace frame. */
export const WorkspaceSidebar = (_props: WorkspaceSidebarProps): null => null;
