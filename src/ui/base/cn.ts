import { clsx, type ClassValue } from 'clsx';

/**
 * Joins class names. What a caller may override belongs into the components layer: of two utility classes of one kind
 * neither wins by its place.
 */
export const cn = (...classes: ClassValue[]): string => clsx(classes);
