import { createContext } from 'react';

/** Hears which form is sent, and whether it is saved then. */
export const FollowSubmission = createContext<
  (submission: Promise<boolean>, form?: HTMLFormElement) => void
>(() => {});
