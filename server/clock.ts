/** Sets the time zone to China's, since times are stored as text without a zone. It must be imported first: other
 *  modules read times while they load. */
process.env.TZ = 'Asia/Shanghai'
