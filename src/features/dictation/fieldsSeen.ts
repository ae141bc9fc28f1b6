import { createContext } from 'react';

/** Whether the text fields in a floating panel are visible. Dictation stops when the panel is closed or collapsed. */
export const FieldsSeenContext = createContext(true);
