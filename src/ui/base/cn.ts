import { clsx, type ClassValue } from 'clsx';

/**
 * Joins class names. Their order has no effect. A style that callers may override belongs in the components layer, not
 * in a utility class.
 */
export const cn = (...classes: ClassValue[]): string => clsx(classes);
