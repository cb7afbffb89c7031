/**
 * Gives the path of the notifications page as a plain constant, without importing any screen.
 */
export const notificationsPath = '/notifications';
