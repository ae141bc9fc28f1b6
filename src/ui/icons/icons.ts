// The icon set, with one component for each icon. The build leaves out icons that nothing imports.
export * from 'lucide-react';
export { CircleUserRoundIcon as PersonIcon, TriangleAlertIcon as AlertIcon } from 'lucide-react';
export type { LucideIcon as IconComponent } from 'lucide-react';
