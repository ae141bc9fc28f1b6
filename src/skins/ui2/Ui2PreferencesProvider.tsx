import '#unbuilt.ts';
import type { ReactNode } from 'react';

/** Gives the tree below it the look that the user chose. */
export const Ui2PreferencesProvider = ({ children }: { children: ReactNode }) => children;
