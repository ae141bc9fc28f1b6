/*
 * Renders one labelled input and nothing else.
 */
import { createRoot } from 'react-dom/client';

createRoot(document.getElementById('root')!).render(<input aria-label="Anything" />);
