import { createContext, useContext } from 'react';

/** The generation of the interface that a tree of components is drawn in. */
export const Ui2Context = createContext<'modern' | 'classic'>('modern');

export function useUi2(): boolean {
  return useContext(Ui2Context) === 'modern';
}
