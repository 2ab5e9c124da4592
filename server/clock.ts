/** Sets the time zone to China's, since times are stored as text without a zone. `app.ts` imports this file first,
 *  because other modules read times while they load. */
process.env.TZ = 'Asia/Shanghai'
