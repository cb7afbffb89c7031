export const counterPath = '/sales';
export const salesHistoryPath = '/sales/history';
