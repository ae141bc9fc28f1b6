import { createContext } from 'react';

/** Whether the text fields in a window over the page can be seen. Nobody dictates into one that is not. */
export const FieldsSeenContext = createContext(true);
