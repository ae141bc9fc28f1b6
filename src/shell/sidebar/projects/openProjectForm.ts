import { isSidebarCollapsed, useShellLayoutStore } from '../../layout/shellLayoutStore.ts';

/** Opens the field for a new project, whatever hides it. */
export function openProjectForm(): void {
  useShellLayoutStore.getState().uncoverPage();
  const layout = useShellLayoutStore.getState();
  if (isSidebarCollapsed(layout)) layout.toggleSidebar();
  if (layout.collapsedSections.includes('projects')) layout.toggleSection('projects');
  layout.setCreatingProject(true);
}
