import { isSidebarCollapsed, useShellLayoutStore } from '../../layout/shellLayoutStore.ts';

/** Opens what hides the field for a new project, and the field. */
export function openProjectForm(): void {
  const layout = useShellLayoutStore.getState();
  if (isSidebarCollapsed(layout)) layout.toggleSidebar();
  if (layout.collapsedSections.includes('projects')) layout.toggleSection('projects');
  layout.setCreatingProject(true);
}
