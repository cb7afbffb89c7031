/** The contact details of support. A real server would read them from its settings. */
export const supportContact = {
  phone: '+21321000042',
  whatsapp: '213550000042',
  email: 'support@tolvanix.example',
  hours: {
    fr: 'Du samedi au jeudi, de 9 h à 18 h',
    en: 'Saturday to Thursday, 9 a.m. to 6 p.m.',
    ar: 'من السبت إلى الخميس، من 9:00 إلى 18:00',
  },
};
