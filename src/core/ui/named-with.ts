import { createContext } from 'react';

/**
 * The id of the element that completes the names of the buttons in there. Every row has a button “Retirer”: for screen readers,
 * each also says what it removes.
 *
 *     <span id={name}>{part.name}</span>
 *     <NamedWith value={name}><IconButton label={t(remove)} … /></NamedWith>
 */
export const NamedWith = createContext<string | undefined>(undefined);
