import { clsx, type ClassValue } from 'clsx';

/**
 * Joins class names. The order of the names has no effect on which style applies. So if callers may override a style,
 * define that style in the components layer, not with a utility class.
 */
export const cn = (...classes: ClassValue[]): string => clsx(classes);
