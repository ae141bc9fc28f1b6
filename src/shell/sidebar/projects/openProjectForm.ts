import { isSidebarCollapsed, useShellLayoutStore } from '../../layout/shellLayoutStore.ts';

/** Opens the form for a new project in the sidebar, and expands the sidebar if necessary. */
export function openProjectForm(): void {
  useShellLayoutStore.getState().uncoverPage();
  const layout = useShellLayoutStore.getState();
  if (isSidebarCollapsed(layout)) layout.toggleSidebar();
  if (layout.collapsedSections.includes('projects')) layout.toggleSection('projects');
  layout.setCreatingProject(true);
}
