// The stroke icon set: one component for each icon, named after it. A page loads only those that it imports.
export * from 'lucide-react';
export { CircleUserRoundIcon as PersonIcon, TriangleAlertIcon as AlertIcon } from 'lucide-react';
export type { LucideIcon as IconComponent } from 'lucide-react';
